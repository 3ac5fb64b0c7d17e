# An invoice with a suffix counts along: behind it nobody is asked again what was agreed to, and the server is
# asked no more for a year full of invoices.
today 12/03/2026
begin in counter
make file p.csv: Cliente/fornitore,Documento n.,Data documento,Totale;C00003,8,02/03/2026,122
choose Manutenzione > Importa…
pick Archivio: Partite
file ~/p.csv
press Importa
press Avvia
see importate: 1, Errori: 0
keys Return
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9
see c'è già il numero 8, di
press Numera lo stesso
keys Return Return Escape
see Confermato
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
press Cliente
fill Suffisso: A
press Righe
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9
not see c'è già
keys Return Return Escape
see Confermato
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
press Righe
press Righe
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9
not see c'è già
keys Return Return Escape
see Confermato
