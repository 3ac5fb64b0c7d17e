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
walk Archivi
walk Contabilità but Prima nota
walk Vendite but Documenti di vendita, Fatturazione differita e stampa in serie
walk Ordini
walk Magazzino
walk Manutenzione
quit
