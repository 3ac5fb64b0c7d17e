# A branch that takes back a copy reads what the other one sends again, and where it has to switch the exchange on first.
today 30/03/2026
begin in shop
choose Manutenzione > Copia di sicurezza
see SHOP_1-a-mano
press OK
choose Manutenzione > Impostazioni dell'azienda
press Archivio
pick Movimenti di magazzino: sì
press Salva
keys Escape
choose Manutenzione > Scambio di file
pick Movimenti di magazzino: Sì
fill the server Server
press Salva
close
quit
today 31/03/2026
start again SHOP
choose Manutenzione > Copia di sicurezza
see SHOP_2-a-mano
press OK
choose Archivi > Chiudi archivio
file ~/.local/share/norvo/BackUp SHOP/SHOP_2-a-mano.sqzz | ~/.local/share/norvo/SHOP/SHOP.SOLV
choose Manutenzione > Espandi una copia di sicurezza…
see Movimenti di magazzino
not see Clienti, articoli, listini, sconti, accordi quadro e tabelle
not see spento
not see numeri già dati
picture exchanged
keys Escape
# Monday's copy is older than the exchange
file ~/.local/share/norvo/BackUp SHOP/SHOP_1-a-mano.sqzz | ~/.local/share/norvo/SHOP/SHOP.SOLV
choose Manutenzione > Espandi una copia di sicurezza…
see è ancora spento
see pagina Archivio
picture older
press Apri
