# The program's options are set without a company too, and hold after a new start.
start
press Annulla
choose Manutenzione > Impostazioni del programma
pick Mostra il menù della contabilità: no
pick Mostra i menù di vendite, ordini e magazzino: no
keys Return
see Almeno uno dei due
pick Mostra il menù della contabilità: sì
fill Indirizzo del server: 192.168.1.10
press Stampanti
fill Righe del foglio 2: 20
picture program-settings
keys Return
see Le impostazioni sono state salvate
kill
start again
press Annulla
choose Manutenzione > Impostazioni del programma
press Rete e varianti
field Indirizzo del server: 192.168.1.10
press Stampanti
field Righe del foglio: 66
field Righe del foglio 2: 20
press Annulla
# so does the paper of PDF files, which is not that of printers
choose Archivi > Formato di pagina
pick Per le stampe: in PDF
pick Foglio: A5
press Salva
kill
start again
press Annulla
choose Archivi > Formato di pagina
field Foglio: A4
pick Per le stampe: in PDF
field Foglio: A5
