# In January, with December not closed yet: sales of 190 in 2026 and of 380 in 2027. What 2026 has earned isn't this year's profit.
today 31/12/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
quit
today 07/01/2027
start again COUNTER
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
close
close
choose Contabilità > Bilancio civilistico
press Stampa
press Avvia
printed VIII | Utili (perdite) portati a nuovo | 190
printed 21) | Utile (perdita) dell'esercizio | 380 | 190
printed IX | Utile (perdita) dell'esercizio | 380 | 190
close

# December's figures are in the other year: what last year has left isn't what it had in November.
steps up to november
    pick Saldi: Fino a una data
    fill #: 30/11/2026
    press Stampa
    see La data viene prima dell'esercizio in cui lavori
    close
do up to november: Fino al
choose Contabilità > Bilancio di verifica
do up to november: al
choose Contabilità > Partitari
fill al: 30/11/2026
press Stampa
see La data viene prima dell'esercizio in cui lavori
