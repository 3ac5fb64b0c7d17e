# A colleague generates Intrastat while the print window is open: his period isn't done again. Whole months are proposed.
today 05/05/2026
begin in european
open the network
choose Contabilità > Genera Intrastat
field al: 30/04/2026
fill al: 28/02/2026
pick Crea le schede: Sì
press Genera

at anna
start --client
press È la stessa
choose Contabilità > Genera Intrastat
pick Crea le schede: Sì
press Genera
press Avvia
see Schede Intrastat create: 3.
keys Return
close
field Data dal: 01/05/2026
field al: 31/05/2026
pick Sezione: Cessioni
field al: 30/04/2026
quit

at server
press Avvia
see Gli acquisti sono già stati elaborati fino a questa data.
keys Return
field Data dal: 01/05/2026
quit
