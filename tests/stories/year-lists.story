# The lists of a year: who bought and sold how much, and the plain lists of the archives
today 31/03/2026
begin in booked
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 30/03/2026
fill Causale: FARC
fill Cliente/fornitore: F00005
fill Documento n.: R1
fill-cell 1 Conto: 31.01.002
fill-cell 1 Imponibile: 400
fill-cell 1 Aliquota: 22
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Dati IVA di clienti e fornitori
press Stampa
press Avvia
see non sono ancora calcolati
keys Return
close
choose Contabilità > Elenchi clienti e fornitori
field Anno: 2026
picture vat-lists-panel
press Esegui
press Avvia
see Clienti e fornitori con importi: 6
keys Return
field Ultimo anno: 2026
pick Operazione: Scrivi il file telematico
press Esegui
see Nessun file è stato scritto
keys Return
pick Operazione: Stampa l'elenco dei clienti
press Esegui
press Avvia
picture of page vat-list
printed C00001 | 1.691 | 278
not printed Inversione contabile
press Chiudi
pick Nella forma usata fino al 2005: Sì
press Esegui
press Avvia
picture of page old-vat-list
press Chiudi
close
choose Contabilità > Elenchi clienti e fornitori
field Anno: 2026
close

choose Contabilità > Dati IVA di clienti e fornitori
field Anno: 2026
grey Anno
pick Ordina per: Regione
picture vat-data-panel
press Stampa
press Avvia
picture of page vat-data
printed Totale generale | 3.641,45 | 677,88
press Chiudi
close

choose Archivi > Anagrafiche contabili
picture master-lists-panel
press Stampa
press Avvia
picture of page chart-list
printed 01.01.002 | Software | 10.10.05.10
press Chiudi
pick Elenca: Clienti
pick Con gli altri dati della scheda: Sì
press Stampa
press Avvia
picture of page customer-list
press Chiudi
pick Elenca: Indirizzi di clienti e fornitori
fill Copie: 2
press Stampa
press Avvia
picture of page addresses
press Chiudi
close

choose Contabilità > Scollega le partite
fill Data dal: 01/03/2026
fill al: 15/03/2026
press Scollega
press Scollega
see Registrazioni scollegate: 2.
keys Return

# In February they are made once more.
quit
today 10/02/2027
start again BOOKED
choose Contabilità > Elenchi clienti e fornitori
field Anno: 2026
