# The grinders have no customs code yet: who makes the Intrastat cards hears it, before the declaration is refused.
today 31/03/2026
begin in european
choose Contabilità > Genera Intrastat
pick Crea le schede: Sì
press Genera
press Avvia
see A questa merce manca la nomenclatura
see MAC
see Questa merce è dichiarata a 0 kg
