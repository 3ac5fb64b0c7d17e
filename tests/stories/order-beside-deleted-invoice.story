# Two orders were paid for with one advance. While its invoice is on file, an invoice that has deducted from it
# isn't deleted alone: the next one would deduct it again.
today 20/12/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 500
keys F9 Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 10
press Spese e acconti
fill Prima fattura di acconto/Numero interno: 1
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 10
press Spese e acconti
fill Prima fattura di acconto/Numero interno: 1
keys F9
press Salva così
keys Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Da ordine n.: 1
fill-cell 1 Quantità: 2
press Spese e acconti
keys F9 Return Return
keys Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Da ordine n.: 2
fill-cell 1 Quantità: 1
press Spese e acconti
keys F9 Return Return
keys Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Elenco dei documenti
pick Documenti: Tutti
pick Elimina gli altri documenti confermati e i DdT fatturati: Sì
fill Numero da: 2
fill a: 3
press Stampa
press Stampa ed elimina
press Avvia
see FT 2 FT 3
see La fattura dell'acconto scalato resta in archivio
picture refused-deletion
keys Return
see Documenti eliminati: 0.
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Da ordine n.: 2
press Spese e acconti
field Prima fattura di acconto/Imponibile: 
