# The deposit on crates is owed to who has them: by the account of its card it is no revenue, and what comes back lowers the debt.
steps document
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps issue
    keys F9 Return Return Escape
    see Confermato
today 31/03/2026
begin in counter
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: CZ24
fill Descrizione: Cauzione cassa 24
fill Unità di misura: PZ
fill IVA: N1
fill Conto vendite: 25.02.003
fill Prezzo: 3
pick A magazzino: No
keys Ctrl+S
see Salvato
do document: FT
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 10
fill-cell 2 Articolo: CZ24
fill-cell 2 Quantità: 10
do issue
do document: NC
fill-cell 1 Articolo: CZ24
fill-cell 1 Quantità: 4
do issue
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Piano dei conti
open 25.02.003
field Saldo: -18,00
close
open 40.01.001
field Saldo: -260,00
