# A repair under warranty goes back: what came in is the customer's, a spare part of ours has its price, and who says that
# nobody is charged isn't contradicted by the next figure.
today 31/03/2026
begin in counter
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: TERE
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: TERU
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
cell 1 Prezzo:
fill-cell 2 Articolo: TAZ
see Qui esce solo merce di terzi
fill-cell 2 Quantità: 1
cell 2 Prezzo: 22,50
press Cliente
field Da fatturare: Sì
pick Da fatturare: No
press Righe
to-cell 2 Articolo
keys Ctrl+E
fill-cell 2 Articolo: POSA
fill-cell 2 Quantità: 2
press Cliente
field Da fatturare: No
keys Ctrl+S
see Salvato
press Modifica
press Righe
to-cell 2 Articolo
keys Ctrl+E
fill-cell 2 Articolo: POSA
fill-cell 2 Quantità: 1
press Cliente
field Da fatturare: No
