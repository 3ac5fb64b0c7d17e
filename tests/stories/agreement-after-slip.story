# Neither a slip of the day nor one of the customer costs him the prices of his framework agreement.
today 30/06/2026
begin in counter
choose Vendite > Accordi quadro
keys Ctrl+N
fill Codice: OFF26
fill Descrizione: Ristoro officine
fill Cliente: C00002
fill Valido dal: 01/01/2026
fill Valido al: 31/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Vendita: 170
keys Ctrl+S
see Salvato
keys Escape
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Tipo: DT
fill Data: 05/03/2026
press Cliente
fill Accordo quadro: OFF26
press Righe
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 5
cell 1 Prezzo: 170,00
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
fill-cell 2 Prezzo: 165
fill Data: 05/04/2026
see OFF26 non vale
keys Return
cell 1 Prezzo: 190,00
fill Data: 05/03/2026
cell 1 Prezzo: 170,00
cell 2 Prezzo: 165,00
fill Cliente: C00001
see OFF26 non vale
keys Return
cell 1 Prezzo: 190,00
fill Cliente: C00002
cell 1 Prezzo: 170,00
press Cliente
field Accordo quadro: OFF26

# Who types on reads that an article isn't in it, and isn't held up
press Righe
fill-cell 3 Articolo: TAZ
see TAZ non è nell'accordo quadro
fill-cell 3 Quantità: 2
cell 3 Prezzo: 22,50

# Nor does a row that was emptied between the others
fill-cell 4 Articolo: MAC
fill-cell 4 Quantità: 3
cell 4 Prezzo: 170,00
fill-cell 3 Articolo:
fill Data: 05/04/2026
see OFF26 non vale
keys Return
cell 1 Prezzo: 190,00
cell 4 Prezzo: 190,00
fill Data: 05/03/2026
cell 1 Prezzo: 170,00
cell 4 Prezzo: 170,00

# Nor does the slip cost him another customer's agreement, which somebody has given him too
choose Archivi > Chiudi tutte le finestre
press Abbandona
choose Vendite > Accordi quadro
keys Ctrl+N
fill Codice: GRP26
fill Cliente: C00003
fill-cell 1 Articolo: MAC
fill-cell 1 Vendita: 150
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
press Cliente
fill Accordo quadro: GRP26
press Continua
keys Return
press Righe
cell 1 Prezzo: 150,00
fill Cliente: C00001
see GRP26 non vale
keys Return
cell 1 Prezzo: 190,00
fill Cliente: C00002
cell 1 Prezzo: 150,00
