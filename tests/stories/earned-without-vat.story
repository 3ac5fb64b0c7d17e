# Sales statistics that include the VAT say the same mark-up as the others: the VAT is the state's.
today 12/03/2026
begin in counter
steps statistics
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Stampe > Statistiche di vendita
    pick Raggruppa per: Articolo
    press Stampa
    press Avvia
    printed MAC | #
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
do statistics: 190,00 | 100,00 | 80,00 | 137,50
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Impostazioni del programma
press Documenti
pick Statistiche e liste dei movimenti comprendono l'IVA: Sì
keys Ctrl+S
do statistics: 231,80 | 100,00 | 80,00 | 137,50
# Lists of movements include it too, and say so.
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Elenco dei movimenti
press Stampa
press Avvia
printed Tutti i magazzini e tutti i depositi · Valori con IVA
printed Totale | 231,80
