# The codes of the program before have leading zeros. Later lists come back from a spreadsheet, which has taken them off, and people don't type them.
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Clienti e fornitori
    file ~/#.txt
    press Importa
    press Avvia
steps terms of
    choose Archivi > Chiudi tutte le finestre
    choose Archivi > Clienti e fornitori
    open #
    press Condizioni
today 01/07/2026
begin in emilia
make file clienti.txt: Codice|Ragione sociale|Località|Partita IVA|Pagamento;0072|Allevamento del Po|Cremona|00743110157|BB30;0073|Allevamento Gambara|Crema||BB30;0074|Canile|Crema||BB30;074|Canile|Lodi||BB30
do take in: clienti
see importate: 4, Errori: 0
keys Return
close
make file clienti nuovi pagamenti.txt: Codice|Ragione sociale|Pagamento;72|Allevamento del Po|BB;73|Allevamento Gambara|BB;74|Canile|BB;75|Allevamento Gambara|BB30
do take in: clienti nuovi pagamenti
see Schede importate: 3, Errori: 1, Warning: 0
keys Return
do terms of: Allevamento del Po
field Pagamento: BB
picture old-codes-without-zeros
do terms of: Canile
field Pagamento: BB30

# So do lists with VAT numbers, and those without names. What the old code is on the card stays.
make file clienti con partita IVA.txt: Codice|Ragione sociale|Partita IVA|Pagamento;72|Allevamento del Po|743110157|BB30
choose Archivi > Chiudi tutte le finestre
do take in: clienti con partita IVA
see Schede importate: 1, Errori: 0, Warning: 0
keys Return
make file clienti senza nomi.txt: Codice|Pagamento;73|BB30;74|BB
choose Archivi > Chiudi tutte le finestre
do take in: clienti senza nomi
see Schede importate: 1, Errori: 1, Warning: 0
keys Return
do terms of: Allevamento del Po
field Pagamento: BB30
press Riferimenti e sedi
field Codice alternativo: 0072

choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: 72
see Allevamento del Po
fill Cliente: 73
see Allevamento Gambara
