# The server is started anew, or wants passwords from now on, while a colleague types notes or what she has counted: they are saved all the same.
today 31/03/2026
begin in counter
open the network
at anna
start --client
press È la stessa
choose Archivi > Clienti e fornitori
open Gabbiano
press Note
type Vuole la merce prima delle 11.
at server
kill
start again COUNTER
at anna
seconds pass 10
press OK
press Salva
see Salvato
choose Archivi > Chiudi tutte le finestre

choose Magazzino > Inventario fisico
press Conteggi
fill-cell 2 Contato: 64
at server
kill
start again COUNTER
at anna
seconds pass 10
keys Ctrl+S
see I conteggi da soli

press Conteggi
fill-cell 2 Contato: 63
at server
choose Manutenzione > Attiva parole chiave
press OK
fill Nuova parola chiave: mela42
fill Ripeti: mela42
press OK
press OK
at anna
keys Ctrl+S
see accedi di nuovo al server
press OK
fill Parola chiave: mela42
press OK
see I conteggi da soli
press Conteggi
cell 2 Contato: 63
