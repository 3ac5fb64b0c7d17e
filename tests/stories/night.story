# After each night's export the company is open as it was, for the same user and whoever joins it. Nobody's company closes late in the morning.
today 12/03/2026
begin in counter
choose Manutenzione > Attiva parole chiave
press OK
fill Nuova parola chiave: mela42
fill Ripeti: mela42
press OK
press OK
choose Manutenzione > Impostazioni del programma
keys Ctrl+Up
press Assistenza
fill FLG2: 4096
press Salva
keys Return
seconds pass 47400
seconds pass 60
written lines dumal-export*.txt: 2
choose Archivi > Clienti e fornitori
open Aurora
press Modifica
fill Telefono: 0541 7
press Salva
close
close
seconds pass 86400
seconds pass 60
written lines dumal-export*.txt: 3
choose Archivi > Clienti e fornitori
seconds pass 97200
seconds pass 60
written dumal-export*.txt: export rinviato a domani
open Aurora
field Telefono: 0541 7
quit
