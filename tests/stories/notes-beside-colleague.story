# Two people write notes on one customer: both stay.
begin in emilia
open the network
at anna
start --client
press È la stessa
at server
choose Archivi > Clienti e fornitori
open Bar Aurora
press Note
type Chiude il lunedi
at anna
choose Archivi > Clienti e fornitori
open Bar Aurora
press Note
type Paga in contanti
keys Ctrl+S Ctrl+S
see Salvato
at server
keys Ctrl+S
see Un collega ha scritto intanto in queste note
keys Return
see Chiude il lunedi
see Paga in contanti
keys Ctrl+S Ctrl+S
see Salvato
press Note •
see Chiude il lunedi
see Paga in contanti
