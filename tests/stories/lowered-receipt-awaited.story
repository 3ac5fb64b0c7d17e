# A credit note has lowered an invoice and its receipt, whose money nobody has entered yet: the note isn't that money. Another note covers the next receipt, and a reminder asks first whether the bank has collected.
today 10/03/2026
steps close
    choose Archivi > Chiudi tutte le finestre
steps sell
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00001
    fill-cell 1 Articolo: MAC
steps pieces
    fill-cell 1 Quantità: #
    keys F9 Return Return Escape
    see Confermato
    do close
steps send
    choose Vendite > Effetti e file RiBa
    pick Stampa: File RiBa
    file ~/riba.txt
    press Stampa
begin in counter
do sell: FT
fill Pagamento: RB30FM
do pieces: 2
do sell: NC
press Cliente
fill Causale contabile: NCVF
fill Partita: 261
press Righe
do pieces: 1
choose Vendite > Effetti
open 463,60
press Modifica
fill-cell 1 Rata: 231,80
keys Ctrl+S
see Salvato
do close
do send
press Avvia
press Segna
do close
do sell: NC
fill-cell 1 Quantità: 1
keys F9
press Salva così
keys Return Return Escape
see Confermato
quit

today 04/05/2026
start again COUNTER
do sell: FT
fill Pagamento: RB30FM
do pieces: 1
do send
see Effetto nr. 2, Bar Aurora: 231,80, da incassare 0,00
press Lasciali fuori
keys Return
do close
choose Contabilità > Scadenzari e partite
pick Prospetto: Solleciti
press Stampa
press Avvia
see 30/04/26, Bar Aurora: 231,80
