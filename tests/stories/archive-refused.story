# An archive that can't be opened is refused in words, and the program stays.
today 12/03/2026
start
press Avanti
fill Ragione sociale: Emilia Forniture
press Avanti
press Avanti
press Avanti
fill Nome dell'archivio: PROVA
press Avanti
press Avanti
press Avanti
press Conferma
choose Manutenzione > Copia di sicurezza
see Copia di sicurezza fatta
press OK
quit
hold PROVA
start again PROVA
see già aperto in un altro programma
press Annulla
release
file PROVA
choose Archivi > Apri archivio…
choose Archivi > Clienti e fornitori
press Nuovo
fill Ragione sociale: Ferramenta Bianchi
# the unsaved card keeps the company open
choose Archivi > Chiudi archivio
see La scheda è stata modificata
press Torna alla scheda
field Ragione sociale: Ferramenta Bianchi
press Salva
keys Escape
# a file that isn't an archive leaves it open too
make file lettera.SOLV: Gentile cliente
file ~/lettera.SOLV
keys Ctrl+O
see non è un archivio
press OK
choose Archivi > Clienti e fornitori
row 1: Ferramenta Bianchi
quit
damage PROVA
start again PROVA
see danneggiato
press OK
# closing had left a copy of the day
file BackUp PROVA/PROVA_4.sqzz
keys Ctrl+O
see Questa è una copia di sicurezza
see PROVA-ripreso
press Crea e apri
choose Archivi > Clienti e fornitori
row 1: Ferramenta Bianchi
quit
start again ASSENTE
see non c'è più
press Annulla
quit
