# The same takings, or the same part of an invoice, typed at two desks or once more next morning: the second time the person is asked. Who types equal amounts at his own desk knows it.
today 30/03/2026
steps takings
    choose Contabilità > Prima nota
    keys Ctrl+N Ctrl+4
    fill Data: 30/03/2026
    fill Causale: CORR
    fill-cell 1 Importo con IVA: 1220
    fill-cell 1 Aliquota: 22
steps paid
    choose Contabilità > Prima nota
    keys Ctrl+N Ctrl+1
    fill Causale: INC
    fill-cell 1 Conto dare: 14.02.001
    fill-cell 1 Conto avere: C00002
    fill-cell 1 Dare: #
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
do takings
keys Ctrl+S
see Salvato: Registrazione 2
do takings
keys Ctrl+S
see Salvato: Registrazione 3
today 31/03/2026
quit
start again COUNTER
do takings
keys Ctrl+S
see La registrazione 2, dello stesso giorno, ha già gli stessi corrispettivi
picture takings-typed-twice
keys Escape
fill-cell 1 Importo con IVA: 1221
keys Ctrl+S
see Salvato: Registrazione 4
open the network
at anna
start --client
press È la stessa
do paid: 60
keys Ctrl+S
see Salvato: Registrazione 5
do paid: 10
keys Ctrl+S
see Salvato: Registrazione 6
do paid: 10
keys Ctrl+S
see Salvato: Registrazione 7
at server
do paid: 50
keys Ctrl+S
see Salvato: Registrazione 8
do paid: 60
keys Ctrl+S
see La registrazione 5, dello stesso giorno, ha già 60,00 tra gli stessi conti
picture part-paid-typed-twice
press Salva così
see Salvato: Registrazione 9
# The bank in a row of its own
do paid: 10
fill-cell 1 Conto avere: #
fill-cell 2 Conto dare: #
fill-cell 2 Conto avere: C00002
fill-cell 2 Avere: 10
keys Ctrl+S
see La registrazione 6, dello stesso giorno, ha già 10,00 tra gli stessi conti
