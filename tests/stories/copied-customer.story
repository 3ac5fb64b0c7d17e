# A copy of a customer is a customer, whatever was entered last. Under another name it is asked about what is still the
# first one's; a site with its firm's name isn't, nor is one of a group.
today 10/02/2026
steps copy
    choose Archivi > Chiudi tutte le finestre
    choose Archivi > Clienti e fornitori
    open Sartoria Neri
    keys Ctrl+D
    fill Ragione sociale: #
    keys Ctrl+S
steps new
    choose Archivi > Chiudi tutte le finestre
    choose Archivi > Clienti e fornitori
    keys Ctrl+N
    fill Codice: #
begin in counter
choose Archivi > Clienti e fornitori
do new: C
fill Ragione sociale: Sartoria Neri
fill Partita IVA: 01234567897
fill E-mail: neri@example.com;ada@example.com
press E-mail
opened mailto:neri@example.com,ada@example.com
keys Ctrl+S
see Salvat
do new: F
fill Ragione sociale: Filati Rossi
fill Partita IVA: 01234567897
keys Ctrl+S
see Salvat
do copy: Sartoria Verdi
see Anche Sartoria Neri, C00006, ha questi dati: Partita IVA, E-mail
picture copied-customer
keys Return
fill E-mail:
fill Partita IVA: 00743110157
keys Ctrl+S
see Salvato C000
do copy: Sartoria Neri Modena
see Salvato C000
do new: C
fill Ragione sociale: Bottoni Bianchi
fill Partita IVA: 00743110157
keys Ctrl+S
see Anche Sartoria Verdi
press Salva così
see Salvato C000
close
open Bottoni Bianchi
press Modifica
fill Località: Parma
keys Ctrl+S
see Salvato

# Its site isn't a second firm with its number.
do copy: Sartoria Gialli
see Anche Sartoria Neri
press Salva così
see Salvato C000
do copy: Sartoria Rosa
not see Anche
see Salvato C000
