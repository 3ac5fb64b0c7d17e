# An invoice collects an earlier one with it: the sum at the due dates says how much of it is that one's.
today 31/03/2026
begin in booked
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: MAC
fill Descrizione: Macinacaffè
fill Prezzo: 100
fill IVA: 22
fill Conto vendite: 40.01.001
keys Ctrl+S Escape
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
press Riferimenti
fill Prima partita: 263
pick Nelle scadenze: Sì
press Scadenze
see Partite precedenti, a parte 1.969,73
keys Ctrl+L
see Partite precedenti, a parte 3.813.929
not see Partite precedenti, a parte 3.813.929,
keys Ctrl+L
press Riferimenti
fill Prima partita:
press Scadenze
not see Partite precedenti, a parte
