# Who gives up the log-in of another archive goes on in his own.
begin in preset
choose Manutenzione > Attiva parole chiave
press OK
fill Nuova parola chiave: mela42
fill Ripeti: mela42
press OK
press OK
quit
seed emilia
start again EMILIA
choose Archivi > Clienti e fornitori
file ~/.local/share/norvo/PRESET/PRESET.SOLV
choose Archivi > Apri archivio…
see Parola chiave
press Annulla
choose Archivi > Clienti e fornitori
open Aurora
