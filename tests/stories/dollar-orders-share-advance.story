# Two orders in dollars share an advance in euro: the second keeps its part once the documents are deleted.
today 20/12/2026
begin in counter
choose Contabilità > Valute
open Dollaro USA
press Modifica
fill Cambio in euro: 1,25
keys Ctrl+S
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 500
keys F9 Return Return Escape
see Fattura 1
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
press Cliente
fill Valuta: US
press Righe
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 10
press Spese e acconti
fill Prima fattura di acconto/Numero interno: 1
fill Prima fattura di acconto/Imponibile: 250
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
press Cliente
fill Valuta: US
press Righe
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 10
press Spese e acconti
fill Prima fattura di acconto/Numero interno: 1
fill Prima fattura di acconto/Imponibile: 375
keys F9
press Salva così
keys Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Elenco dei documenti
pick Documenti: Tutti
pick Elimina gli altri documenti confermati e i DdT fatturati: Sì
press Stampa
press Stampa ed elimina
press Avvia
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Da ordine n.: 2
press Spese e acconti
field Prima fattura di acconto/Imponibile: 375,00
