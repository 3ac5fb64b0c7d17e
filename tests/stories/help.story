# Help opens in the browser: about the window in front, or how things are done.
today 12/03/2026
start
press Annulla
choose Aiuto > Come si fa
opened Help/Come.html
keys F1
opened Help/CheCosa.html
choose Aiuto > Sito di Norvo
opened https://www.norvo.example
choose Aiuto > Scrivi all'assistenza
opened mailto:assistenza@norvo.example
choose Manutenzione > Configurazione guidata…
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
choose Norvo > Informazioni su Norvo
see Archivio aperto
press OK
choose Archivi > Clienti e fornitori
choose Aiuto > Aiuto su questa finestra
opened Help/DBCF/DBCF.html
quit
