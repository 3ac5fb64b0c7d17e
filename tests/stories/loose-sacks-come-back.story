# Two pallets of 40 sacks are paid and fetched by the sack: two sacks that come back aren't two pallets. One says so by the unit.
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
fill Codice: NPK
fill Descrizione: Concime sacco 25 kg
fill Unità di misura: SA
fill Seconda unità: PL
fill Che contiene: 40
fill Prezzo: 15
keys Ctrl+S
see Salvat
do sell: FT
fill Causale: RIT
fill-cell 1 Articolo: NPK
fill-cell 1 U.m.: PL
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Da ritirare
do sell: DT
fill-cell 1 Articolo: NPK
fill-cell 1 Quantità: 1
cell 1 U.m.: PL
keys Ctrl+S Return
see Salvat
do sell: DT
fill-cell 1 Articolo: NPK
fill-cell 1 Quantità: -2
cell 1 U.m.: SA
cell 1 Importo: -30,00
fill-cell 1 Quantità: 1
cell 1 U.m.: PL
cell 1 Importo: 600,00
fill-cell 1 Quantità: -1
fill-cell 1 U.m.: PL
cell 1 Importo: -600,00
