# A customer's repaired machine is typed on a fiscal receipt, or with a discount: it goes home on a note, and nobody charges a new one.
today 31/03/2026
screen 1366 768
steps bring
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Movimenti di magazzino
    keys Ctrl+N
    fill Causale: TERE
    fill Cliente/fornitore: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    keys Ctrl+S
    see Salvato
steps type
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
steps go-home
    keys Ctrl+S
    row 1: Sua, qui in riparazione MAC
    keys Return
    see Salvato
    field Tipo: DT
    field Causale: TERU
    cell 1 Importo:
begin in counter
choose Vendite > Tipi di documento
keys Ctrl+N
fill Codice: RF
fill Descrizione: Ricevuta
pick Documento: Ricevuta fiscale
fill Causale magazzino: VEN
keys Ctrl+S
do bring
do type: RF
do go-home
do bring
do type: DT
fill-cell 1 Sconto: 10
do go-home
