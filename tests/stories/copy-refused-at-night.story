# The copy of the day fails while nobody is there: nothing waits for an answer, and who comes back reads of it.
today 09/03/2026
begin in counter
choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Ragione sociale: Forno Neri
keys Ctrl+S Escape
make file .local/share/norvo/BackUp COUNTER: x
seconds pass 86400
seconds pass 60
not see La copia di sicurezza non è riuscita
see Forno Neri
keys Down
seconds pass 5
see La copia di sicurezza non è riuscita
