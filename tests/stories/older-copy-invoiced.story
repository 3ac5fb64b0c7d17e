# Who takes back an older copy makes the deferred invoices again as they were, and is asked only where another customer
# would get one of their numbers.
steps deliver
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Cliente: #
    fill Tipo: DT
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    keys F9
    keys Return Return Escape
    see Da fatturare

today 10/03/2026
begin in shop
do deliver: C00002
do deliver: C00001
choose Manutenzione > Copia di sicurezza
press OK
quit
today 31/03/2026
start again SHOP
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 31/03/2026
press Stampa
press Avvia
see Vuoi creare
keys Alt+C
see Fatture create: 2
keys Return
choose Archivi > Chiudi tutte le finestre
choose Archivi > Chiudi archivio
file ~/.local/share/norvo/BackUp SHOP/SHOP_2-a-mano.sqzz | ~/.local/share/norvo/SHOP/SHOP.SOLV
choose Manutenzione > Espandi una copia di sicurezza…
see Documenti emessi dopo la copia: 2
press Apri
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 31/03/2026
press Stampa
press Avvia
see Vuoi creare
press Non ora
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill Tipo: FT
fill Data: 31/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9
open Altra merce
keys Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 31/03/2026
press Stampa
see Il prossimo numero è 2
see l'ha già avuto
