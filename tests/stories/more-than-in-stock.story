# Who sells more than there is reads it at the quantity, also when he types on.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
to-cell 1 Articolo
type MAC
keys Return
type 7
keys Return
see In giacenza: 6
picture more-than-in-stock
fill-cell 1 Quantità: 4
not see In giacenza
to-cell 2 Articolo
type MAC
keys Return
type 3
keys Return
see In giacenza: 2

# Of another deposit that says nothing, nor of goods that come back.
press Riferimenti
fill Dal deposito: 02
press Righe
not see In giacenza
press Riferimenti
fill Dal deposito: 01
press Righe
fill-cell 2 Quantità: 4
see In giacenza: 2
fill Tipo: NC
not see In giacenza
