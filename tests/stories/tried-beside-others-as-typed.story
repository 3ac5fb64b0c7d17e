# Of what a customer has on trial one piece is given to him, and one is sold in dollars, each beside goods from the shelf. The document that Norvo writes for it is a gift, too, and has the same exchange rate.
today 31/03/2026
steps document
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps tried and another
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    fill-cell 2 Articolo: TAZ
    fill-cell 2 Quantità: 6
    keys Ctrl+S
    open In prova da lui
    keys Return
    see Salvato
begin in counter
choose Magazzino > Articoli
do document: DT
fill Causale: VIS
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see DdT

do document: DT
fill Causale: OMAG
do tried and another
press Successivo
cell 1 Articolo: MAC
field Causale: OMAG
do document: FT
press Cliente
fill Valuta: US
fill Cambio: 1,25
press Righe
do tried and another
press Successivo
cell 1 Articolo: MAC
press Cliente
field Cambio: 1,250000
