# Tiles are invoiced in boxes of 1,44 m² and fetched in parts: the note proposes boxes, too, and what is left is told in boxes. Whoever typed ten for ten boxes left square metres too many.
today 07/09/2026
steps sell
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
begin in counter
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: GRES
fill Descrizione: Gres grigio 60x60
fill Unità di misura: MQ
fill Seconda unità: SC
fill Che contiene: 1,44
fill Prezzo: 25
keys Ctrl+S
see Salvat
do sell: FT
fill Causale: RIT
fill-cell 1 Articolo: GRES
fill-cell 1 U.m.: SC
fill-cell 1 Quantità: 30
keys F9 Return Return Escape
see Da ritirare
do sell: DT
fill-cell 1 Articolo: GRES
cell 1 U.m.: SC
cell 1 Prezzo: 36,00
fill-cell 1 Quantità: 10
keys Ctrl+S
row 1: Della fattura 1, da ritirare 30 SC GRES
picture paid-in-boxes
keys Return
see Salvato
see ancora da ritirare: 20 SC

# Who invoices square metres has them on the note.
do sell: FT
fill Cliente: C00001
fill Causale: RIT
fill-cell 1 Articolo: GRES
fill-cell 1 Quantità: 43
keys F9 Return Return Escape
see Da ritirare
do sell: DT
fill Cliente: C00001
fill-cell 1 Articolo: GRES
cell 1 U.m.: MQ
fill-cell 1 Quantità: 3
keys Ctrl+S
row 1: Della fattura 2, da ritirare 43 MQ GRES
