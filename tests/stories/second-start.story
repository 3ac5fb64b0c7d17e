# Norvo runs once: another start brings it to the front, and an archive that it names is opened there.
today 12/03/2026
start
press Avanti
fill Ragione sociale: Emilia Forniture
press Avanti
press Avanti
press Avanti
fill Nome dell'archivio: PRIMA
press Avanti
press Avanti
press Avanti
press Conferma
choose Manutenzione > Configurazione guidata…
press Avanti
fill Ragione sociale: Bianchi Impianti
press Avanti
press Avanti
press Avanti
fill Nome dell'archivio: SECONDA
press Avanti
press Avanti
press Avanti
press Conferma
choose Archivi > Clienti e fornitori
press Nuovo
fill Ragione sociale: Zanetti Edilizia
also start
field Ragione sociale: Zanetti Edilizia
also start PRIMA
see La scheda è stata modificata
press Torna alla scheda
field Ragione sociale: Zanetti Edilizia
press Salva
press Annulla
also start PRIMA
choose Manutenzione > Aziende
row 1: Emilia Forniture
# the archive that is open already only comes forward
also start PRIMA
row 1: Emilia Forniture
close
# what isn't there is said by the program that runs
also start ASSENTE
see non c'è più
press Annulla
quit
