# A customer wants an invoice of his fiscal receipt: it is copied, and the goods have left, and were sold, once. The day's takings
# are to leave it out.
today 31/03/2026
begin in receipts
choose Vendite > Agenti
keys Ctrl+N
fill Codice: A1
fill Ragione sociale: Luca Riva
fill Provvigione %: 8
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: RF
fill Cliente: C00002
press Cliente
fill Agente: A1
press Righe
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
keys Ctrl+D
fill Tipo: FT
keys Ctrl+S
row 1: Della ricevuta 1
keys Return
see Salvato
keys F9 Return Return Escape
see Fattura 1
see Questa vendita non va anche nei corrispettivi
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open MAC
field Giacenza: 5
choose Archivi > Chiudi tutte le finestre
choose Vendite > Stampe > Statistiche di vendita
pick Raggruppa per: Articolo
press Stampa
press Avvia
printed MAC | Macinacaffè | 1,00 | 190,00
choose Archivi > Chiudi tutte le finestre
choose Vendite > Elaborazioni > Genera le provvigioni
press Genera
press Avvia
see Provvigioni generate: 1.
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open RF
close
press Elimina
see Questa ricevuta è stata fatturata
keys Return
