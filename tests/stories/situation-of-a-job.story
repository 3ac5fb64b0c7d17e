# The parts of a job are rows of one article. In a line together they aren't called as the first of them.
today 31/03/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: POSA
fill-cell 1 Descrizione: Murature
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 12000
fill-cell 2 Articolo: POSA
fill-cell 2 Descrizione: Pavimenti
fill-cell 2 Quantità: 1
fill-cell 2 Prezzo: 5000
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Ordini > Situazione degli ordini clienti
press Stampa
press Avvia
printed POSA | Posa in opera | 17.000,00
press Chiudi
pick Stampa: Righe di ogni cliente
press Stampa
press Avvia
printed POSA | Murature | 12.000,00
