# Who brings his open items along types a credit note without its minus: the customer would owe it. Norvo asks.
today 31/03/2026
begin in emilia
choose Contabilità > Partite
keys Ctrl+N
fill Cliente/fornitore: C00002
fill Causale: NCV
fill Documento n.: 5
fill Data documento: 10/03/2026
fill Imponibile: 100
keys Ctrl+S
see con il segno meno
keys Escape
fill Imponibile: -100
field Saldo: -100,00
keys Ctrl+S
see Salvato
