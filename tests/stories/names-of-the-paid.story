# Who is paid, and who pays, comes before the accounts of a like name: else a cost takes the money, and the invoice stays open.
today 31/03/2026
begin in emilia
choose Archivi > Clienti e fornitori
keys Ctrl+N
type F
keys Tab
fill Ragione sociale: Telefonia Lario
keys Ctrl+S
see Salvato
keys Ctrl+N
type F
keys Tab
fill Ragione sociale: Nuova Energia
keys Ctrl+S
see Salvato
keys Ctrl+N
type C
keys Tab
fill Ragione sociale: Telefonate e Bar
keys Ctrl+S
see Salvato
keys Ctrl+N
type C
keys Tab
fill Ragione sociale: Pulizie Rossi
keys Ctrl+S
see Salvato
close
close
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Causale: FA
fill Cliente/fornitore: telefonia
fill Documento n.: 12
to-cell 1 Conto
type-rows 1: 31.02.003 | 100 | 22
keys Ctrl+S
see Salvato

# A supplier is paid: the phone bill is what he sent, not the account of that name
keys Ctrl+N Ctrl+1
fill Causale: PAG
to-cell 1 Conto dare
type telef
keys Return
see Scegli – Clienti e fornitori
row 1: F00006 Telefonia Lario
picture names-of-the-paid
keys Return
cell 1 Conto dare: F00006
cell 1 Dare: 122,00
keys Ctrl+S
see Salvato

# Also when his name only holds what the account begins with
keys Ctrl+N Ctrl+1
fill Causale: PAG
to-cell 1 Conto dare
type energia
keys Return
row 1: F00007 Nuova Energia
keys Return Escape
press Abbandona

# A cost that is paid at once has no supplier: a customer of a like name comes after it
keys Ctrl+N Ctrl+1
fill Causale: PAG
to-cell 1 Conto dare
type puliz
keys Return
row 1: 31.02.007 Pulizie
keys Escape Escape
press Abbandona

# A customer pays
keys Ctrl+N Ctrl+1
fill Causale: INC
to-cell 1 Conto avere
type telef
keys Return
row 1: C00008 Telefonate e Bar
rows 1
press Altro archivio
row 1: 31.02.003 Telefono e internet
press Altro archivio
row 1: F00006 Telefonia Lario
press Altro archivio
press Altro archivio
keys Return
cell 1 Conto avere: 31.02.003

# A customer gets money back
keys Escape
press Abbandona
keys Ctrl+N Ctrl+1
fill Causale: RIMC
to-cell 1 Conto dare
type telef
keys Return
row 1: C00008 Telefonate e Bar
keys Return

# The money's own side, and other entries, have the accounts first
to-cell 1 Conto avere
type telef
keys Return
row 1: 31.02.003 Telefono e internet
keys Escape Escape
press Abbandona
keys Ctrl+N Ctrl+1
fill Causale: GIRO
to-cell 1 Conto dare
type telef
keys Return
row 1: 31.02.003 Telefono e internet
