# A print is leafed through in the viewer; a table goes into files, and a saved print opens again.
begin in preset
choose Contabilità > Intestazione dei registri
fill alla: 2
press Stampa
press Avvia
printed Pagina 2
see 1/2
grey Precedente
keys PageDown
see 1/2
keys Ctrl+PageDown
see 2/2
grey Successiva
press Vai a pagina
fill Pagina: 1
press Vai
see 1/2
# Return presses the filled button, which asks for the paper or says that there is no printer
keys Return
not see 1/2
keys Escape
see 1/2
# arrows and the space bar read on over the end of a page
keys Space
see 1/2
keys Space
see 2/2
keys Up
see 1/2
keys Down
see 2/2
# to the first line and to the last one
keys Home
see 1/2
keys End Up
see 2/2
press Chiudi
press Chiudi

choose Contabilità > Aliquote IVA
press Stampa
see Stampa · Aliquote IVA
press Avvia
printed pages 1
printed 22D4 | IVA 22% detraibile al 40% | 22,00 | 60,00
not printed 22D4 | 50,00
file ~/aliquote.pdf
press Salva PDF
written aliquote.pdf: %%EOF
see salvata in aliquote.pdf
click 22D4
field Descrizione: IVA 22% detraibile al 40%
press Chiudi
choose Archivi > Chiudi tutte le finestre

# a file dialog that is cancelled leads back to the print window
choose Contabilità > Aliquote IVA
press Stampa
keys Down Down
pick Tipo di file: Testo
press Avvia
file ~/aliquote.txt
press Avvia
written aliquote.txt: IVA 22% detraibile al 40%
press Stampa
keys Down Down
pick Tipo di file: Stampa da riaprire in Norvo
file ~/aliquote.pmsp
press Avvia
file ~/aliquote.pmsp
choose Archivi > Apri una stampa salvata…
printed 22D4 | IVA 22% detraibile al 40%
press Chiudi
file ~/aliquote.txt
choose Archivi > Apri una stampa salvata…
see non è una stampa di Norvo
press OK
choose Archivi > Formato di pagina
pick Foglio: A5
press Salva
press Stampa
press Avvia
printed 22D4 | IVA 22% detraibile al 40%
press Chiudi

choose Manutenzione > Giornale delle operazioni
press OK
press Stampa
press Avvia
printed Numero | Data | Ora | Utente | Postazione | Operazione

# A type of document that borrows its numbers has no sign for that where its last number stands.
choose Vendite > Tipi di documento
press Stampa
press Avvia
printed FT | Fattura
not printed FT | -1
