# December's advance is booked among the debts, as the accountant asks. January's invoice takes it off there, and the goods are sold for all they cost.
today 31/12/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill Data: 10/12/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 5
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Data: 12/12/2026
fill Cliente: C00002
fill-cell 1 Articolo: #
fill-cell 1 Descrizione: Acconto 30% sull'ordine 1
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 285
fill-cell 1 IVA: 22
to-cell 1 Prezzo
press Dettagli…
fill Conto: 23.02.002
press OK
keys F9 Return Return Return Escape
see L'acconto è segnato nell'ordine
quit

today 12/01/2027
start again COUNTER
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Da ordine n.: 1
field Totale: 811,30
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Bilancio di verifica
press Stampa
press Avvia
printed Clienti | 1.159,00
printed IVA sulle vendite | 209,00
printed Vendite di merci | 950,00
printed Utile (ricavi meno costi) | 950,00
