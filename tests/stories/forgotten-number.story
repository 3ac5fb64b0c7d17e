# A firm that has moved in forgets to say where its invoices had come to: it is asked before two have one number.
today 12/03/2026
begin in counter
make file p.csv: Cliente/fornitore,Documento n.,Data documento,Totale;C00003,12,02/03/2026,122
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
see c'è già il numero 12
picture forgotten-number
keys Return
see Da confermare
keys F9
press Numera lo stesso
keys Return Return Escape
see Confermato
