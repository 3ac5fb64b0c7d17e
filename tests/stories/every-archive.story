# Every line of the menus opens its window, F1 says something there, a list shows an empty card, and prints and jobs run.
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
walk Archivi but Apri archivio…, Apri una stampa salvata…, Chiudi archivio, Chiudi tutte le finestre, Azienda e magazzino…
walk Contabilità
walk Vendite
walk Ordini but Ordini EDI da un file…
walk Magazzino but Aggiornamenti del fornitore
walk Manutenzione but Interrompi Norvo…, Memoria, Monitor dell'archivio, Scrivi lo stato dell'archivio, Scrivi le ultime operazioni, Esplodi e implodi un archivio…, Espandi una copia di sicurezza…, Errori interni, Utenti, Giornale delle operazioni, Copia di sicurezza, Configurazione guidata…, Attiva parole chiave, Cambia parola chiave…, Esporta tutti gli archivi…, Esporta…, Importa…, Metti da parte i dati dell'azienda, Riprendi i dati dell'azienda…
choose Manutenzione > Utenti
press OK
press Nuovo
keys Escape
close
