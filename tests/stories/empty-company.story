# A company that begins without any table: what can't work yet says what it needs, every other line does its work.
today 12/03/2026
start
press Avanti
fill Ragione sociale: Emilia Forniture
press Avanti
press Avanti
keys Down
press Avanti
fill Nome dell'archivio: VUOTA
press Avanti
press Avanti
press Avanti
press Conferma
choose Contabilità > Prima nota
see Completa prima i codici fissi, in Contabilità > Tabelle
press OK
choose Vendite > Documenti di vendita
see codici fissi
press OK
choose Vendite > Fatturazione differita e stampa in serie
see codici fissi
press OK
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: A
press Acquisto
fill Prezzo di acquisto: 10
fill Ricarico: 50
press Articolo
field Prezzo: 15,00
keys Escape
press Abbandona
close
walk Archivi but Apri archivio…, Apri una stampa salvata…, Chiudi archivio, Chiudi tutte le finestre, Azienda e magazzino…
walk Contabilità but Prima nota
walk Vendite but Documenti di vendita, Fatturazione differita e stampa in serie
walk Ordini but Ordini EDI da un file…
walk Magazzino but Aggiornamenti del fornitore
walk Manutenzione but Interrompi Norvo…, Memoria, Monitor dell'archivio, Scrivi lo stato dell'archivio, Scrivi le ultime operazioni, Esplodi e implodi un archivio…, Espandi una copia di sicurezza…, Errori interni, Utenti, Giornale delle operazioni, Copia di sicurezza, Configurazione guidata…, Attiva parole chiave, Cambia parola chiave…, Esporta tutti gli archivi…, Esporta…, Importa…, Metti da parte i dati dell'azienda, Riprendi i dati dell'azienda…
quit
