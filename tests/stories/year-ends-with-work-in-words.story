# A December ends with work that is sold in words: it moves no goods and stands on no card, and its year can be closed all the same.
today 31/12/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: #
fill-cell 1 Descrizione: Assistenza di dicembre
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 100
fill-cell 1 IVA: 22
keys F9 Return Return Escape
see Fattura 1
choose Archivi > Chiudi tutte le finestre
quit

today 07/01/2027
start again COUNTER
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
choose Archivi > Cambia esercizio
choose Magazzino > Schede degli articoli
pick Tipo di stampa: Definitiva
press Stampa
keys Shift+Ctrl+Return
press OK
see fino al 31/12/2026
press Rendi definitiva
choose Archivi > Chiudi tutte le finestre
choose Vendite > Elenco dei documenti
pick Documenti: Tutti
pick Elimina gli altri documenti confermati e i DdT fatturati: Sì
press Stampa
press Stampa ed elimina
press Avvia
keys Return
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Consolidamento delle giacenze
fill Fino al: 31/12/2026
press Consolida
press Avvia
see Movimenti consolidati: 2.
