# Who lets notes that are still to be confirmed be invoiced, too, confirms them so: each invoice names its own one.
today 12/03/2026
begin in counter
steps note
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: #
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    keys Ctrl+S
choose Vendite > Documenti di vendita
do note: C00001
do note: C00002
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Impostazioni del programma
press Documenti
pick Fattura anche i documenti di trasporto non stampati: Sì
keys Ctrl+S
keys Escape

choose Vendite > Fatturazione differita e stampa in serie
press Stampa
see ancora da confermare. Prendono ora il loro numero
press Conferma
press Avvia
printed DdT nr. 1 del 12/03/26
printed DdT nr. 2 del 12/03/26
press Crea le fatture
see Documenti di trasporto fatturati: 2
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
row 1: DT 1 Bar Aurora
row 2: DT 2 Hotel Gabbiano
rows 4
