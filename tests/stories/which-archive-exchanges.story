# Whoever opens a copy of an archive that exchanges files says which of the two goes on with that, once.
today 31/03/2026
begin in shop
choose Manutenzione > Impostazioni dell'azienda
press Archivio
pick Documenti di vendita: sì
press Salva
keys Escape
choose Manutenzione > Scambio di file
pick Scambio: Invio e ricezione
fill the server Server
fill Cartella: sede1
fill Utente: norvo
fill Parola chiave: segreta
pick Documenti di vendita: Sì
press Salva
close
choose Manutenzione > Copia di sicurezza
press OK
file BackUp SHOP/SHOP_2-a-mano.sqzz
choose Archivi > Apri archivio…
press Crea e apri
press Apri sempre questa
see Un archivio solo può scambiare
picture which-one
press Passa lo scambio
choose Manutenzione > Scambio di file
field Scambio: Invio e ricezione
close
quit
start again SHOP
press Apri sempre questa
see finora è SHOP-ripreso
press Lascia com'è
choose Manutenzione > Scambio di file
field Scambio: Mai
close
quit
start again SHOP
choose Manutenzione > Scambio di file
field Scambio: Mai
