# A name that is taken is refused where it is typed, and the first company keeps its data.
today 12/03/2026
start
press Avanti
fill Ragione sociale: Emilia Forniture
fill Partita IVA: 09142700352
see Se è di un altro paese comincia con la sua sigla
press Annulla
fill Partita IVA: 09142700351
press Avanti
press Avanti
press Avanti
fill Nome dell'archivio: PROVA
press Avanti
press Avanti
press Avanti
press Conferma
choose Manutenzione > Configurazione guidata…
press Avanti
press Avanti
press Avanti
press Avanti
fill Nome dell'archivio: PROVA
see Esiste già un archivio con questo nome
press Avanti
focus Nome dell'archivio
fill Nome dell'archivio: ../PROVA
see Il nome non può contenere
fill Nome dell'archivio: SECONDA
press Avanti
press Annulla
quit
start again PROVA
choose Manutenzione > Aziende
row 1: Emilia Forniture
quit
