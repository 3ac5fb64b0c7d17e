# Who takes back Tuesday's copy on Thursday reads which invoices have to be written again, and gives nobody else their
# numbers by mistake.
steps write an invoice
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Cliente: #
    fill Tipo: FT
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    keys F9

today 10/03/2026
begin in shop
choose Manutenzione > Copia di sicurezza
press OK
quit
today 12/03/2026
start again SHOP
do write an invoice: C00002
keys Return Return Escape
see Confermato
do write an invoice: C00002
keys Return Return Escape
see Confermato
do write an invoice: C00002
keys Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Archivi > Chiudi archivio
file ~/.local/share/norvo/BackUp SHOP/SHOP_2-a-mano.sqzz | ~/.local/share/norvo/SHOP/SHOP.SOLV
choose Manutenzione > Espandi una copia di sicurezza…
see è di nuovo qui
see va riscritto
see Documenti emessi dopo la copia: 3
see FT 1 del 12/03/2026
press Apri
do write an invoice: C00001
see l'ha già avuto
press Annulla
# the same customer gets the same number again
press Modifica
fill Cliente: C00002
keys F9 Return Return Escape
see Confermato
# whoever wants to go on with other invoices is asked once
do write an invoice: C00001
see l'ha già avuto
press Numera lo stesso
keys Return Return Escape
see Confermato
do write an invoice: C00001
not see l'ha già avuto
