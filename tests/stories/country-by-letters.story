# A country is known by the letters that the world writes for it; letters of none leave the field as it was.
today 31/03/2026
begin in counter
choose Archivi > Clienti e fornitori
open Gabbiano
press Modifica
fill Codice ISO: CH
field Codice ISO: Extra UE
fill Codice ISO: FR
fill Codice ISO: XQ
field Codice ISO: FR
fill Nazione: USA
field Nazione: Stati Uniti d'America
field Codice ISO: Extra UE
fill Nazione: UK
field Nazione: Regno Unito
fill Nazione: Germany
field Nazione: Regno Unito
fill Nazione: Svizzera
field Nazione: Svizzera
fill Nazione: ES
field Nazione: Spagna
fill Nazione: Estonia
field Nazione: Estonia
fill Nazione: Croazia
field Codice ISO: HR
fill Codice ISO: SI
fill Codice ISO: HR
field Codice ISO: HR
