# The program's options are set without a company too, and hold after a new start.
start
press Annulla
choose Manutenzione > Impostazioni del programma
pick Mostra il menù della contabilità: no
pick Mostra i menù di vendite, ordini e magazzino: no
keys Return
see Almeno uno dei due
pick Mostra il menù della contabilità: sì
fill Indirizzo del server: 192.168.1.10:1200
field Indirizzo del server: 192.168.1.10
field Porta del server: 1200
press Stampanti
fill Righe del foglio 2: 20
picture program-settings
keys Ctrl+S
see Le impostazioni sono state salvate
kill
start again
press Annulla
choose Manutenzione > Impostazioni del programma
press Rete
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
close

# An archive may lie elsewhere; a value out of its limits goes back to the usual one
choose Manutenzione > Impostazioni del programma
grey Salva
file ~/.config
pick Cercali: in un'altra cartella
pick Carattere fisso: un altro
fill Nome: Nessuno
see Questo carattere non è installato
fill Nome: Roboto
keys Ctrl+Up
pick Usa il modem: sì
fill Telefono: 0521 123456
fill TMST: 20
fill CRSZ: 8192
press Salva
field TMST: 10
kill
start again
press Annulla
choose Manutenzione > Impostazioni del programma
see .config
press Stampe
field Nome: Roboto
not see Assistenza
keys Ctrl+Up
press Assistenza
field Telefono: 0521 123456
field CRSZ: 8192
