# Customers come before their payment terms, and hear once which are missing. These come from a plain list: their description says the days, or each column counts them from the invoice
today 29/12/2026
begin in counter
make file clienti.csv: Codice,Ragione sociale,Pagamento;C00201,Bar Uno,RiBa 30/60/90 gg fine mese;C00202,Bar Due,RiBa 30/60/90 gg fine mese
choose Manutenzione > Importa…
pick Archivio: Clienti e fornitori
file ~/clienti.csv
press Importa
press Avvia
see importate: 0, Errori: 2
see si chiama così: Pagamento «RiBa 30/60/90 gg fine mese». Quelle che mancano
press Chiudi
close
make file pagamenti.csv: Codice,Descrizione,Rata 1,Rata 2,Rata 3;03,RiBa 30/60/90 gg fine mese,,,;04,RiBa,30,60,90
choose Manutenzione > Importa…
pick Archivio: Condizioni di pagamento
file ~/pagamenti.csv
press Importa
press Avvia
see Schede importate: 2, Errori: 0, Warning: 0
keys Return
pick Archivio: Clienti e fornitori
file ~/clienti.csv
press Importa
press Avvia
see importate: 2, Errori: 0
keys Return
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00001
fill Pagamento: 03
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
press Scadenze
see 31/01/2027
see 28/02/2027
see 31/03/2027
