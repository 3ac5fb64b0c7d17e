# Who confirms an invoice to be paid by transfer is told that it names no account of the company's.
today 31/03/2026
begin in preset
choose Archivi > Clienti e fornitori
keys Ctrl+N
type C
keys Tab
fill Ragione sociale: Carpenteria Bianchi
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill Pagamento: CONT
fill-cell 1 Articolo: #
fill-cell 1 Descrizione: Posa in opera
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 100
keys F9 Return
see confermi?
not see IBAN
press Non ora
press Modifica
fill Pagamento: BB30
keys F9 Return
see Manca il tuo IBAN

# So is who makes a month's invoices at once, and whose customers lack their tax numbers.
press Non ora
press Modifica
fill Tipo: DT
keys F9 Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
press Stampa
press Avvia
see Manca il tuo IBAN
see Mancano la partita IVA e il codice fiscale
see 1, Carpenteria Bianchi
