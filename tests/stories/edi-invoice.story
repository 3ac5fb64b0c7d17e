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
fill Riferimento 3: 8098765000020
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
see L'indirizzo non è completo. Nella scheda servono Indirizzo, CAP e Località.
see Bar Aurora
picture edi-invoice-address
keys Return
choose Archivi > Clienti e fornitori
open Bar Aurora
press Modifica
fill Indirizzo: Via Emilia 12
fill Località: Reggio Emilia
fill CAP: 42121
keys Ctrl+S
close
close
press Trasmetti
see La prima riga deve indicare il documento di trasporto
keys Return
make file .local/share/norvo/EXCHANGE.CNF: edi.mittente = 8012345000017;edi.accompagnatorie = FT
press Trasmetti
see Generato il file INVOIC0000001.txt (fattura nr. 1).
see COUNTER_Out/INVOIC0000001.txt
picture edi-invoice
keys Return
written INVOIC*.txt: INVACC1

# A new one is saved first
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
picture edi-invoice-new
press Trasmetti
see Il documento non è confermato e il suo numero può ancora cambiare.
press Scrivi
see Generato il file INVOIC0000002.txt
keys Return
grey Cliente
see Trasmetti
quit
