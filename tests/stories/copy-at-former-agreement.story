# A newer agreement takes away no price of the one that still holds for other goods, be the copy of these alone or of both.
today 10/06/2026
begin in counter
choose Vendite > Accordi quadro
keys Ctrl+N
fill Codice: ANNO26
fill Cliente: C00002
fill Valido dal: 01/01/2026
fill Valido al: 31/12/2026
fill-cell 1 Articolo: TAZ
fill-cell 1 Vendita: 18
keys Ctrl+S
see Salvato
keys Ctrl+N
fill Codice: GIUGNO26
fill Cliente: C00002
fill Valido dal: 01/06/2026
fill Valido al: 31/12/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Vendita: 170
keys Ctrl+S
press Salva così
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Data: 05/05/2026
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
cell 1 Prezzo: 18,00
keys Ctrl+S
see Salvato
keys Ctrl+D Ctrl+S
see Salvato
field Data: 10/06/2026
cell 1 Prezzo: 18,00
press Cliente
field Accordo quadro: ANNO26
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Data: 05/05/2026
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 3
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
keys Ctrl+S
see Salvato
keys Ctrl+D Ctrl+S
see MAC, prezzo da 190 a 170
not see TAZ, prezzo
keys Return
cell 1 Prezzo: 18,00
cell 2 Prezzo: 170,00
keys Ctrl+S
see Salvato
keys Ctrl+D Ctrl+S
see Salvato
cell 1 Prezzo: 18,00
cell 2 Prezzo: 170,00
choose Archivi > Chiudi tutte le finestre

# Who leaves the price of an agreement that has ended has it.
choose Vendite > Accordi quadro
open ANNO26
press Modifica
fill Valido al: 31/05/2026
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open 05/05/2026
keys Ctrl+D Ctrl+S
see TAZ, prezzo da 18 a 22,50
press Lascia così
see Salvato
cell 1 Prezzo: 18,00
choose Archivi > Chiudi tutte le finestre

# So it is with one that was chosen for a single row.
choose Vendite > Accordi quadro
keys Ctrl+N
fill Codice: TAZZE
fill Valido dal: 01/01/2026
fill-cell 1 Articolo: TAZ
fill-cell 1 Vendita: 17
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00001
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
press Dettagli…
fill Accordo quadro: TAZZE
press OK
keys Ctrl+S
open Altra merce
see Salvato
keys Ctrl+D Ctrl+S
open Altra merce
see Salvato
cell 1 Prezzo: 17,00
