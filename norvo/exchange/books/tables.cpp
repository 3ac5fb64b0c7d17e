#include "norvo/exchange/books/tables.h"

namespace norvo::books {

static constexpr Dump in_order[] = {
    dump_TBUT,              // Aziende
    dump_SEDI,              // Sedi
    dump_TBPU,              // Utenti
    dump_ATTIVITA,          // Attivita
    dump_TBES,              // Esercizi
    dump_TBVA,              // Valute, TassiCambio
    insert_STATO_ARCHIVI,   // StatoArchivi
    dump_TBAI,              // AliquoteIVA
    dump_TBTC,              // CondizioniConsegna
    dump_TBPG,              // CondizioniPagamento
    dump_TBCP,              // CategorieProvvigionali
    dump_TBCO,              // RaggruppamentoConti
    dump_TBCR,              // CentriCosto
    dump_TBMM,              // Commesse
    dump_DBDR,              // RipartCentriCosto
    dump_DBCA,              // AggrCentriCosto
    dump_TBXE,              // RaggruppamentoCEE
    dump_DBSK,              // SchedeContabili
    new_dump_CODICI_FISSI,  // CodiciFissi1
    dump_TBCT,              // CategorieMerceologiche
    dump_TBOL,              // CategorieQuarvel
    dump_TBTP,              // TipologieProdotti
    dump_TBMA,              // Magazzini
    dump_TBDE,              // TitoliDeposito
    dump_TBCM,              // CausaliMagazzino
    dump_DBAG,              // Agenti
    dump_TBZO,              // Zone
    dump_DBBA,              // Banche
    dump_DBBZ,              // BancheAzienda
    dump_TBRV,              // RegistriIVA
    dump_TBCC,              // CausaliContabili
    dump_DBLI,              // Listini
    dump_TBRG,              // GruppiClientiFornitori
    dump_TBSC,              // Sconti
    dump_TBVE,              // Vettori
    dump_DBCF,              // ClientiFornitori
    dump_TBMF,              // MisuratoriFiscali
    dump_TBQA,              // AliquoteCompensiTerzi
    dump_TBQC,              // CausaliCompensiTerzi
    dump_DBPE,              // Percipienti
    dump_UNITA_MISURA,      // UnitaMisura
    dump_PRODUTTORI,        // Produttori
    dump_DBMG,              // Articoli
    dump_DBLP,              // Prezzi
    dump_DBIN,              // DatiInventario
    dump_DBMI,              // ArticoliIndesiderati
    dump_DBAC,              // AccordiQuadro
    dump_DBCS,              // ClassiSconto
    dump_TBTD,              // TipologieDocumenti
    dump_DBOR,              // OrdiniClienti
    dump_DBAQ,              // OrdiniFornitori
    dump_DBLO,              // Lotti
    dump_DBML,              // MovimentiLotti
    dump_DBMV,              // CaricoScarico
    dump_DBDF,              // DocumentiFiscali
    dump_INDIRIZZI,         // Indirizzi
    dump_CONTATTI,          // Contatti
    dump_DBEF,              // Effetti
    dump_DBPR,              // Provvigioni
    dump_TBCB,              // CategorieCespiti
    dump_DBCE,              // Cespiti
    dump_DBMC,              // MovimentiCentriCosto
    dump_DBPA,              // PartiteAperte
    dump_DBPN,              // PrimaNota
    dump_DBPA_pagamenti,    // PagamentiPartiteAperte
    dump_TBLQ,              // LiquidazioniIVA
    dump_DBFD,              // IVADifferita
    dump_DBFD_incassi,      // RigheIVADifferita
    dump_TBDP,              // ModelliIVA
    dump_DBPM_Compensi,     // CompensiTerzi
    dump_DBPM_Versamenti,   // VersamentiRit
    dump_DBSN,              // Scontrini
};

const std::span<const Dump> tables = in_order;

}
