# Who keeps two firms' books picks the wrong archive for a copy to come back in: he is asked before it takes that one's place.
today 10/03/2026
begin in emilia
choose Manutenzione > Copia di sicurezza
press OK
quit
begin in counter
choose Archivi > Chiudi archivio
file ~/.local/share/norvo/BackUp EMILIA/EMILIA_2-a-mano.sqzz | ~/.local/share/norvo/COUNTER/COUNTER.SOLV
choose Manutenzione > Espandi una copia di sicurezza…
see copia dell'archivio EMILIA
press Annulla
quit
start again COUNTER
choose Magazzino > Articoli
rows 5
