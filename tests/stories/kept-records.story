# Who is about to change the company's own data keeps them, and brings them back.
today 31/03/2026
begin in emilia
choose Manutenzione > Diagnosi > Riprendi i dati dell'azienda…
see Non è stato ripreso nulla
press OK
choose Manutenzione > Diagnosi > Metti da parte i dati dell'azienda
see tbut.dump
press OK
choose Manutenzione > Aziende
open Emilia
press Modifica
fill Ragione sociale: Altra
press Salva
close
close
choose Manutenzione > Diagnosi > Riprendi i dati dell'azienda…
see I file messi da parte sono dell'azienda Emilia Forniture Srl.
see di Altra torneranno
picture kept-records
press Riprendi
see sono quelli messi da parte
press OK
choose Manutenzione > Aziende
row 1: Emilia Forniture Srl
