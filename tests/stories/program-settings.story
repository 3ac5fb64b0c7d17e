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
picture program-settings
keys Return
see Le impostazioni sono state salvate
kill
start again
press Annulla
choose Manutenzione > Impostazioni del programma
press Rete e varianti
field Indirizzo del server: 192.168.1.10
