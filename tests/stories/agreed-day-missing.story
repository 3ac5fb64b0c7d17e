# Who pays after the harvest has terms that leave the day to each document. Whoever forgets it is asked; terms that say
# their days ask nothing.
today 31/03/2026
steps note for
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: #
    fill Pagamento: BBDATA
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
begin in counter
do note for: C00001
keys Ctrl+S
see qui è quella proposta, il 30/04/2026
picture agreed-day
press Annulla
fill-cell 1 Scadenza: 30/09/2026
keys Ctrl+S
see Salvato

# So it is on an invoice, once.
choose Archivi > Chiudi tutte le finestre
do note for: C00002
fill Tipo: FT
keys Ctrl+S
see quella proposta, il 30/04/2026
press Salva così
see Salvato
press Modifica
press Righe
fill-cell 1 Quantità: 2
keys Ctrl+S
see Salvato
