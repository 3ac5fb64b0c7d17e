# A rate that rises leaves the articles' prices with VAT. Who changes it hears so, and how to renew them.
today 31/03/2026
begin in moved
choose Contabilità > Aliquote IVA
open 22
press Modifica
fill Aliquota %: 24
see tengono il prezzo con IVA di prima
press Continua
press Salva
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Variazione dei prezzi
pick Prezzo: Di vendita
press Varia
press Avvia
keys Return
close
choose Magazzino > Articoli
open Tazz
field Prezzo: 22,50
field Prezzo con IVA: 27,90
quit
