# The customers leave as text, are changed as a spreadsheet would, and come back; an invoice was posted meanwhile.
today 31/03/2026
begin in counter
choose Manutenzione > Esporta…
pick Archivio: Prezzi dei listini
grey Altre condizioni
pick Archivio: Clienti e fornitori
press Campi…
press Nessuno
open Codice
open Ragione sociale
open Aliquota IVA
open Partite aperte
picture text-fields
press OK
picture text-export
file ~/clienti.txt
press Esporta
press Avvia
see Schede esportate
keys Return
close
written clienti.txt: CFCD \ Codice
written clienti.txt: C00001

choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return
keys Return
keys Escape
see Confermato
choose Archivi > Chiudi tutte le finestre

change file clienti.txt: Hotel Gabbiano => Hotel Gabbiano Srl
change file clienti.txt: => C00020|Forno Neri
change file clienti.txt: => C00021|Pasticceria Verdi|ZZ
choose Manutenzione > Importa…
pick Archivio: Clienti e fornitori
file ~/manca.txt
press Importa
see Importa: l'operazione non è stata completata.
keys Return
make file articoli.txt: Codice|Descrizione|U.M.;X1|Vite|PZ
file ~/articoli.txt
press Importa
see Questo file elenca «Articoli», non «Clienti e fornitori».
keys Return
make file senza.txt: C00901|Ferramenta Bianchi e figli||||||||||||||||||||||||||||||||||||||||||||||||Note
file ~/senza.txt
press Importa
see C00901, Ferramenta Bianchi e figli, Note
keys Escape
file ~/clienti.txt
press Importa
press Avvia
see Schede importate: 2, Errori: 1, Warning: 0
picture text-import
press Chiudi
written *clienti.err: Questo codice non è in tabella.
change file *clienti.err: ZZ => 22
file *clienti.err
press Importa
press Avvia
see Schede importate: 1, Errori: 0, Warning: 0
keys Return
pick Controlla soltanto, senza scrivere nulla: Sì
pick Elimina le schede che il file elenca: Sì
file ~/clienti.txt
press Importa
press Avvia
see Schede che si possono eliminare
keys Return
close
choose Archivi > Clienti e fornitori
open Hotel Gabbiano Srl
press Contabilità
field Partite aperte: 231,80
close
open Pasticceria Verdi
field Codice: C00021
close
quit

# Cards of another branch that can't be taken are told to who looks; their log is one key away
make file .local/share/norvo/COUNTER/COUNTER_In/100_auto_export.txt: #ADD|TBZO|0;|Senza codice
start again COUNTER
seconds pass 5
see Schede arrivate da un'altra sede e non registrate: 1.
press Apri il file
opened TBZO.err
quit
