# Two advances at 22 and 10 % are paid for an order. What its delivery note has no place for is told before the month's invoices
# are printed, and comes off by a row of the note.
today 31/03/2026
begin in counter
steps advance
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    fill-cell 1 Prezzo: 100
    fill-cell 2 Articolo: ZUC
    fill-cell 2 Quantità: 1
    fill-cell 2 Prezzo: 50
    keys F9 Return Return Escape
    choose Archivi > Chiudi tutte le finestre
do advance
do advance
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
fill-cell 2 Articolo: ZUC
fill-cell 2 Quantità: 10
press Spese e acconti
fill Prima fattura di acconto/Numero interno: 1
fill Seconda fattura di acconto/Numero interno: 2
keys F9 Return Escape
choose Archivi > Chiudi tutte le finestre
choose Ordini > Evasione degli ordini
pick Genera documenti o movimenti: Sì
press Evadi
press Avvia
see Documenti creati: 1
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
pick Lavoro: Stampa in serie
fill Tipo da stampare: DT
press Stampa
press Avvia
press Conferma
see Documenti confermati: 1
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
press Stampa
see 100,00 con IVA 10
picture advances-in-batches
press Annulla
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open DT
press Modifica
fill-cell 3 Articolo: #
fill-cell 3 Quantità: -1
fill-cell 3 Prezzo: 100
fill-cell 3 IVA: 10
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
press Stampa
press Avvia
press Crea le fatture
see Fatture create: 1
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open 859,20
