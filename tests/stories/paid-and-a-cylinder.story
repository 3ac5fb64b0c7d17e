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

# He takes some home, and pays them the next day with all that he will fetch: one invoice has them all.
do sell: DT
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 10
keys F9 Return Return Escape
see Da fatturare
do sell: FT
fill Causale: RIT
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 35
keys Ctrl+S
row 1: Del DdT 3, già ritirata ZUC
keys Return
see Salvato
see ancora da ritirare: 25
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
row 4: DT 3 Hotel Gabbiano Confermato

# The invoice is left out after all: the note is to be invoiced again.
open 1.001,00
close
press Elimina
press Elimina
row 4: DT 3 Hotel Gabbiano Da fatturare
