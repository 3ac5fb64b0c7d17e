# Goods went to two building sites for two orders of one customer: his invoice says which are whose.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill Tipo: DT
fill Data: 10/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
press Destinazione e trasporto
fill Destinatario: Cantiere Nord
fill Indirizzo: Via Po 1
press Riferimenti
fill Vostro ordine: VS-1
keys F9 Return Return Escape
keys Ctrl+N
fill Cliente: C00001
fill Tipo: DT
fill Data: 12/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
press Destinazione e trasporto
fill Destinatario: Cantiere Sud, Residenza Le Querce
fill Indirizzo: Strada Provinciale Vignolese 1204
press Riferimenti
fill Vostro ordine: VS-2
keys F9 Return Return Escape
close
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 31/03/2026
press Stampa
press Avvia
press Crea le fatture
keys Return
picture of page sites
printed DdT nr. 1 del 10/03/26 | Cantiere Nord, Via Po 1
printed Vs Rif VS-1
printed DdT nr. 2 del 12/03/26 | Cantiere Sud, Residenza Le Querce
not printed Strada
printed Vs Rif VS-2
not printed DESTINAZIONE
not printed VOSTRO ORDINE
