# Who has no VAT number pays Italian VAT in Germany, too: his invoice is an ordinary one, and Intrastat leaves him out.
today 31/03/2026
begin in counter
choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Codice: C
fill Ragione sociale: Hans Meyer
pick Nazione: Germania
press Condizioni
fill Pagamento: BB
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: Hans Meyer
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Piano dei conti
open 24.01.001
field Saldo: -41,80
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Genera Intrastat
pick Sezione: Cessioni
press Genera
press Avvia
see Nessun dato
