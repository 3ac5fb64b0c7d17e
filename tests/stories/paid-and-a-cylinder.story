# Paid pellets and a gas cylinder leave with the same van: F9 prints both notes, and the question says how many sacks go on which.
today 07/09/2026
steps sell
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
begin in counter
choose Magazzino > Articoli
do sell: FT
fill Causale: RIT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 14
keys F9 Return Return Escape
see Da ritirare
do sell: DT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 40
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
keys F9
row 1: Della fattura 1, da ritirare 14 TAZ
keys Return
see Della fattura 1, da ritirare: 14 TAZ. Norvo ne fa un documento a parte, da confermare. Qui resta: 26 TAZ.
keys Return Return Return Return
see Documento di trasporto 2 a Hotel Gabbiano: confermi? Prende il suo numero e non sarà fatturato.
picture both-notes
keys Return Escape
see DdT 2
cell 1 Quantità: 14
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
not see Da confermare
