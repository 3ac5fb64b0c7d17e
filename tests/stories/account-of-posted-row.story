# The tax that a customer withholds was booked as a sale. Whoever corrects the account on the confirmed invoice reads that the ledger still has the former one.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: #
fill-cell 1 Descrizione: Perizia
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 1000
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: Ritenuta d'acconto 20%
fill-cell 2 Quantità: -1
fill-cell 2 Prezzo: 200
fill-cell 2 IVA: N1
keys F9 Return Return Escape
see Confermato
press Modifica
to-cell 2 Descrizione
keys F8
fill Conto: 12.02.002
keys Return Ctrl+S
see Cambiato solo nel documento: conto di una riga. Correggi anche la sua registrazione
keys Return
see Salvat
press Modifica
fill-cell 1 Descrizione: Perizia tecnica
keys Ctrl+S
not see Cambiato solo
