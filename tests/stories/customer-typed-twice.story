# Two desks have the same new customer in hand: who saves second is asked, also where one calls him Srl. Another site of the firm is no second card of it.
today 31/03/2026
steps new
    choose Archivi > Clienti e fornitori
    keys Ctrl+N
    fill Ragione sociale: Colorificio Nuovo
    fill Indirizzo: #
    fill Partita IVA: 00743110157
begin in emilia
open the network
at anna
start --client
press È la stessa
do new: via Roma, 12
at server
do new: Via Roma 12
press Anagrafica
fill Ragione sociale: Colorificio Nuovo Srl
fill Località: Parma
keys Ctrl+S
see Salvato
at anna
seconds pass 5
keys Ctrl+S
see C'è già Colorificio Nuovo Srl, C00006, con gli stessi dati fiscali
picture customer-typed-twice
press Salva così
see modificato da C00006 a C00007
keys Return
see Salvato
do new: Via Verdi 3
keys Ctrl+S
see Salvato
