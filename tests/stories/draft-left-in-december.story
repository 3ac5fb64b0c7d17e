# An invoice that was left a draft in December is seen in January's list, and named when the drafts are confirmed:
# it stayed out without a word, and nobody was asked to pay it.
today 30/12/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Tipo: FT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
quit
today 07/01/2027
start again COUNTER
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
choose Vendite > Documenti di vendita
row 1: FT Da confermare
close
choose Vendite > Fatturazione differita e stampa in serie
pick Lavoro: Stampa in serie
fill Tipo da stampare: FT
press Stampa
see dell'esercizio prima, e restano da confermare
see 30/12/2026, Hotel Gabbiano
keys Return
choose Archivi > Chiudi tutte le finestre
choose Archivi > Cambia esercizio
choose Vendite > Fatturazione differita e stampa in serie
pick Lavoro: Stampa in serie
fill Tipo da stampare: FT
press Stampa
press Avvia
press Conferma
see Documenti confermati: 1
