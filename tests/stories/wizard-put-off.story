# Whoever closes Norvo in the middle of the wizard finds his answers again, and no answer is left out by mistake.
today 12/03/2026
# Who opens an archive instead has no use for the wizard.
seed preset
start again
press Annulla
file PRESET
keys Ctrl+O
choose Manutenzione > Aziende
quit
start again
choose Manutenzione > Aziende
quit
start
press Avanti
press Avanti
see Questo campo è obbligatorio
focus Ragione sociale
fill Ragione sociale: Emilia Forniture
leave
see Vuoi rivedere la configurazione guidata
press Mostrala ancora
ended 0
start again
press Avanti
field Ragione sociale: Emilia Forniture
# nor does Esc lose them, pressed by mistake when the archive had its proposed name
fill Indirizzo: Via Roma 8
press Avanti
press Avanti
press Avanti
field Nome dell'archivio: Emilia Forniture
keys Escape
choose Manutenzione > Configurazione guidata…
press Avanti
field Indirizzo: Via Roma 8
fill Ragione sociale: L'Angolo del Caffè di Rossi & C. S.a.s.
fill Partita IVA: 12345678903
field Codice fiscale: 12345678903
fill Partita IVA: 00743110157
field Codice fiscale: 00743110157
press Avanti
press Avanti
press Avanti
# the archive is called like the firm, as far as whole words go, unless one wants another name
field Nome dell'archivio: L'Angolo del Caffè di Rossi
press Avanti
fill Inizio esercizio: 01/07/2027
field Fine esercizio: 30/06/2028
fill Fine esercizio: 30/06/2027
press Avanti
see La data finale viene prima
focus Fine esercizio
fill Fine esercizio: 30/06/2028
press Avanti
fill Anno IVA: 26
see quattro cifre
fill Anno IVA: 2027
press Avanti
press Conferma
choose Manutenzione > Aziende
row 1: L'Angolo del Caffè di Rossi
quit
