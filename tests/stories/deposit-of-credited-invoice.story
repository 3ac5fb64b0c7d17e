# A wrong invoice took off the deposit of 100 that its customer had paid. It is credited whole and written again as its copy:
# the deposit is his, and comes off once.
today 20/03/2026
steps issue
    keys F9 Return Return Escape
    not see Conferma e stampa
steps copy
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    open #
    keys Ctrl+D
steps has deposit
    press Spese e acconti
    field Caparra: #
    press Righe
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
press Spese e acconti
fill Caparra: 100
keys F9 Return Escape
keys F6
press Evadi
fill Tipo: FT
do has deposit: 100,00
do issue
# While it stands, its copy sells other goods.
do copy: 463,60
do has deposit:
fill Tipo: NC
do has deposit:
do issue
see Da scalare o rimborsare: caparra della fattura 1, 100,00
# The credit note is still open: its copy writes the invoice again, too.
keys Ctrl+D
fill Tipo: FT
see La caparra della fattura 1 si detrae qui
do has deposit: 100,00
keys Escape
press Abbandona
do copy: FT 1
see La caparra della fattura 1 si detrae qui
picture deposit-of-credited-invoice
do has deposit: 100,00
# What he has paid isn't another customer's.
fill Cliente: C00002
do has deposit:
fill Cliente: C00001
do has deposit: 100,00
fill Tipo: NC
do has deposit:
fill Tipo: FT
do has deposit: 100,00
do issue
do copy: FT 1
do has deposit:
# The second try was wrong, too.
choose Archivi > Chiudi tutte le finestre
press Abbandona
choose Vendite > Documenti di vendita
do copy: FT 2
fill Tipo: NC
do issue
do copy: FT 2
do has deposit: 100,00
do issue
# A part that comes back leaves the deposit to the rest of the goods, as far as that bears it.
do copy: FT 3
fill Tipo: NC
fill-cell 1 Quantità: 1
do issue
do copy: FT 3
do has deposit:
