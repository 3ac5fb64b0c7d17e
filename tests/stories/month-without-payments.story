# A customer who pays nothing in August pays in September, on the day that the firm has chosen for that.
today 12/05/2026
begin in counter
choose Manutenzione > Impostazioni dell'azienda
fill Giorno dopo mese escluso: 10
keys Ctrl+S
keys Escape
choose Contabilità > Condizioni di pagamento
keys Ctrl+N
fill Codice: GF
fill Descrizione: Al 25, mai in agosto
fill Numero di rate: 2
pick Giorno: Giorno fisso
fill Giorni prima rata: 30
fill Giorni tra le rate: 60
fill Giorno fisso: 25
pick Mese escluso: Agosto
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Pagamento: GF
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
press Scadenze
cell 1 Scadenza: 25/06/2026
cell 2 Scadenza: 10/09/2026
