# A chain of shops reads its invoices from files: one button writes them, once the firm has its location number.
today 19/03/2026
begin in counter
choose Magazzino > Articoli
open MAC
press Modifica
fill Codice a barre: 8001234500011
keys Ctrl+S
close
close
choose Archivi > Clienti e fornitori
open Bar Aurora
press Modifica
press Riferimenti e sedi
fill Riferimento interno: 8098765000013
keys Ctrl+S
close
close

choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
keys F9 Return Return Escape
see Confermato
not see Trasmetti
make file .local/share/norvo/EXCHANGE.CNF: edi.mittente = 8012345000017
press Modifica
press Annulla
see Trasmetti
picture edi-invoice-card
press Trasmetti
see Fattura EDI: il file non è stato scritto.
see La prima riga deve indicare il documento di trasporto
keys Return
make file .local/share/norvo/EXCHANGE.CNF: edi.mittente = 8012345000017;edi.accompagnatorie = FT
press Trasmetti
see Generato il file INVOIC0000001.txt (fattura nr. 1).
see COUNTER_Out/INVOIC0000001.txt
picture edi-invoice
keys Return
written INVOIC*.txt: INVACC1
quit
