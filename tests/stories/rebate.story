# A credit note for a rebate says nothing of transport, whatever the customer's deliveries say; one for goods that come back does.
today 20/03/2026
steps article
    fill-cell 1 Articolo: #
    fill-cell 1 Quantità: 1
steps print
    keys F9 Return Return
begin in counter
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: ABB
fill Descrizione: Abbuono su merce
pick A magazzino: No
fill Prezzo: 10
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Vettori
keys Ctrl+N
fill Codice: BR
fill Ragione sociale: Corriere Rapido
fill Indirizzo: Via dei Mille 8
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
press Destinazione e trasporto
fill Aspetto dei beni: Scatole
fill Colli: 3
fill Porto: Franco
fill Vettore: BR
press Righe
do article: MAC
do print
printed VETTORE | PORTO | COLLI
printed Corriere Rapido · Via dei Mille 8
keys Escape

# Its copy for an article that nobody keeps in stock, and for words alone
keys Ctrl+D
fill Tipo: NC
do article: ABB
do print
printed RIFERIMENTO
not printed TRASPORTO
not printed Scatole
not printed Corriere Rapido
picture of page rebate
keys Escape
keys Ctrl+N
fill Tipo: NC
fill Cliente: C00001
press Destinazione e trasporto
fill Porto: Franco
fill Vettore: BR
press Righe
to-cell 1 Articolo
type #
keys Return
type Abbuono di fine anno
keys Return
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 50
do print
printed Abbuono di fine anno | 1 | 50,00
not printed TRASPORTO
not printed Corriere Rapido
keys Escape

# The machine itself comes back.
keys Ctrl+N
fill Tipo: NC
fill Cliente: C00002
press Destinazione e trasporto
fill Vettore: BR
press Righe
do article: MAC
do print
printed CAUSALE DEL TRASPORTO
printed Corriere Rapido · Via dei Mille 8
keys Escape

# Somebody else carries the goods for once.
keys Ctrl+N
fill Cliente: C00002
press Destinazione e trasporto
fill Vettore: BR
fill Nome del vettore: Rossi Trasporti
press Righe
do article: MAC
do print
printed Rossi Trasporti
not printed Corriere Rapido · Via dei Mille 8
