# Support staff look inside; the network is opened against a warning.
begin in emilia
choose Archivi > Clienti e fornitori
open Aurora
choose Manutenzione > Diagnosi > Monitor dell'archivio
type recinfo
keys Return
row 2: db name DBCF
type clients
keys Return
row 7: client utente 1
type Stat
keys Return
rows 10
see Comando sconosciuto
type stat
keys Return
rows 33
picture monitor
close
choose Manutenzione > Diagnosi > Memoria
see Memoria disponibile:
close
choose Manutenzione > Diagnosi > Scrivi lo stato dell'archivio
press OK
written EMILIA.SOLV_status.txt: DBCF - COMM 00000000
written EMILIA.SOLV_status.txt: Documenti Fiscali: testata 1696 riga 334 (max righe 914)
choose Manutenzione > Diagnosi > Scrivi le ultime operazioni
see solo codici e numeri
press OK
written velto_log.txt: <[00000001]DBST>

choose Manutenzione > Impostazioni del programma
press Rete
pick Gli altri computer possono collegarsi: Sì
picture network-settings
press Salva
see chiunque nella rete entra nell'archivio come amministratore
press Continua
choose Manutenzione > Utenti collegati
see La rete è aperta e le parole chiave non sono attive
close
choose Manutenzione > Diagnosi > Interrompi Norvo…
press Interrompi
ended 1
