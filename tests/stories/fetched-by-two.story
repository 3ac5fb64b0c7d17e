# Five boxes are paid. Two colleagues write down that they were fetched, at the same moment: the second one is told, and sells what was never paid.
today 31/03/2026
steps type
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 5
    keys Ctrl+S
steps sell
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00001
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 5
steps fetch
    do sell: DT
    fill-cell 2 Articolo: MAC
    fill-cell 2 Quantità: 1
    keys Ctrl+S
begin in counter
open the network
at anna
start --client
press È la stessa
at server
do type: FT
see Salvato
choose Archivi > Chiudi tutte le finestre
do type: DT
row 1: Di una bozza di fattura
at anna
do type: DT
row 1: Di una bozza di fattura
keys Return
see Salvato
at server
keys Return
see Nel frattempo un altro utente ha preso la stessa merce
keys Return Ctrl+S
see Salvato
field Causale: VEN

# So it is where they have a machine with them, which is on no invoice: what was fetched gets a note of its own.
at anna
choose Archivi > Chiudi tutte le finestre
at server
choose Archivi > Chiudi tutte le finestre
do sell: FT
keys Ctrl+S
open Altra merce
see Salvato
choose Archivi > Chiudi tutte le finestre
do fetch
at anna
do fetch
open Di una bozza di fattura
see Di una bozza di fattura: 5 TAZ. Norvo ne fa un documento a parte
keys Return
see Salvato
at server
open Di una bozza di fattura
see Di una bozza di fattura: 5 TAZ. Norvo ne fa un documento a parte
keys Return
see Di questo cliente c'è già un DdT da confermare
press Salva così
see Nel frattempo un altro utente ha preso la stessa merce
keys Return
cell 1 Quantità: 5
keys Ctrl+S
open Altra merce
see Salvato
field Causale: VEN
