# Who types "merci" in a supplier's invoice is offered what they cost first: they went to the stock in hand, and the profit was too high.
today 31/03/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Causale: FA
fill Cliente/fornitore: F00005
fill Documento n.: 88
fill-cell 1 Conto: merci
see Rimanenze di merci
keys Return
cell 1 Nome del conto: Acquisti di merci
