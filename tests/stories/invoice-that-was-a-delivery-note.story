# An invoice was to be a delivery note. It becomes one once the ledger has it no more: the month's invoices would charge the goods once more.
today 31/03/2026
steps make it a delivery note
    press Modifica
    keys Ctrl+*
    fill Tipo: DT
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Confermato
do make it a delivery note
see prima di dargli questo tipo elimina la sua registrazione
fill Tipo: FT
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
press Elimina
press Elimina
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys End Return
do make it a delivery note
keys Ctrl+S
see Da fatturare
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
press Stampa
press Avvia
press Crea le fatture
see Fatture create: 1
keys Return Escape
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Partite
rows 1
quit
