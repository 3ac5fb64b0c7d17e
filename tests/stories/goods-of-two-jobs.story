# Two customers have ordered work at a lump sum. One has got goods for it, the other has bought his: each is asked
# about alone.
today 31/03/2026
steps close
    choose Archivi > Chiudi tutte le finestre
steps order work and goods
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: #
    fill-cell 1 Articolo: POSA
    fill-cell 1 Quantità: 1
    fill-cell 1 Prezzo: 4000
    keys F9 Return Escape
    see Confermato
    do close
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Cliente: #
    fill Tipo: DT
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 2
    keys F9 Return Return Escape
    see Da fatturare
    do close
begin in counter
do order work and goods: C00001
do order work and goods: C00002
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 31/03/2026
press Stampa
see n. 1 del 31/03/2026, Bar Aurora
not see Hotel Gabbiano
press No, fattura
see n. 2 del 31/03/2026, Hotel Gabbiano
press Sì, aspetta
press Avvia
printed Bar Aurora
press Crea le fatture
see Documenti di trasporto fatturati: 1.
