// Movements of cost centres, and open items with what is paid of each instalment.
#include "kt4/base/format.h"
#include "norvo/accounting/prints/due_list.h"
#include "norvo/exchange/books/shared_rows.h"
#include "norvo/exchange/books/tables.h"
#include "records/DBMC.h"
#include "records/DBPA.h"
#include "records/DBRP.h"

#include <algorithm>

namespace norvo::books {

// Amounts are in euro, so the rate is the constant 1 and the date of the exchange is that of the
// document.
inline constexpr std::array<ExportColumn<DBMC::Stored>, 14> centre_movements {{
    {"@numrec", count},
    {"NumeroInterno", DBMC::number},
    {"DataRegistrazione", DBMC::date},
    {"NumeroDocumento", DBMC::document},
    {"DataDocumento", DBMC::document_date},
    {"NumeroPrimaNota", constant<0>},  // those of an entry go out with it, if it is still there
    {"code_CausaleContabile", DBMC::reason},
    {"NumeroProtocolloIVA", DBMC::protocol},
    {"code_ClienteFornitore", DBMC::party},
    {"code_Valuta", euro},
    {"DataCambio", DBMC::document_date},
    {"CoefficienteCambio", constant<1>},
    {"code_Azienda", company},
    {"@notes", notes},
}};

void dump_DBMC(Export& run)
{
    // The rows use rows_of_centres from the shared header, so a change to those columns reaches
    // beyond this table.
    run.table({.names = {"QX_MovimentiCentriCosto", centre_movements,
                   {{"@rows", {"QX_RigheMovCentriCosto", rows_of_centres}}}},
                  .shown = "Movimenti Centri di Costo"},
        [&](Table& table) {
            // Closing a year removes its entries, but not what they brought to the centres.
            const auto goes_alone = [&](const auto& movement) {
                // Entry 0 means that the movement was made without one, so there is nothing to
                // look up.
                if (movement[DBMC::entry] == 0)
                    return true;
                // A number alone proves nothing: the entry may be gone. So a movement stays out in
                // one case only, when its entry is found and brings its centres. With entry 120 no
                // longer there, the movement goes out here.
                const auto entry = run.find_once(DBPN::by_number(movement[DBMC::entry]));
                return !entry || !brings_its_centres(entry);
            };
            // Heads are of DBMC but the rows are of DBRB, which is why the type of the rows is
            // named.
            table.each_card<DBRB::Stored>(DBMC::by_number, goes_alone, [&](const auto& card) {
                table.add(
                    centre_movements, card.head, [&](JsonRow& out) { out.rows(rows_of_centres, card.rows); });
            });
        });
}

// The total and the balance each go out twice, the second time as the amount in currency, which is
// the same since the currency is euro at a rate of 1.
inline constexpr std::array<ExportColumn<DBPA::Stored>, 21> open_items {{
    {"@numrec", count},
    {"NumeroInterno", DBPA::number},
    {"code_ClienteFornitore", DBPA::party},
    {"NumeroDocumento", DBPA::document},
    {"DataDocumento", DBPA::document_date},
    {"Anno", DBPA::year},
    {"code_CausaleContabile", DBPA::reason},
    {"code_CondizionePagamento", DBPA::terms},
    {"ProtocolloIVA", DBPA::protocol},
    {"code_Agente", DBPA::agent},
    {"code_Valuta", euro},
    {"DataCambio", DBPA::document_date},
    {"CoefficienteCambio", constant<1>},
    {"RifTracciabilita", DBPA::traceability},
    {"Importo", DBPA::total},
    {"ImportoVC", DBPA::total},
    {"IVA", DBPA::vat},
    {"Saldo", DBPA::balance},
    {"SaldoVC", DBPA::balance},
    {"code_Azienda", company},
    {"@notes", notes},
}};

// A payment together with the item that it pays. Both payment tables are written from this: the
// one nested in the instalments and the one of dump_DBPA_pagamenti.
struct ItemPayment {
    RecordView<DBRP::Stored> head;
    // Read for the reference to the instalment in later_payments, which needs the party, year and
    // document of the item. The nested payments don't use it.
    RecordView<DBPA::Stored> item;
    // Counted from 1, like ItemInstalment::number.
    std::int32_t instalment;
};

// The sign tells what the payment does to the open amount: "-" if it lowers it, "+" if it raises
// it. It is the opposite of the sign that ItemInstalment::paid gives the same payment.
static void sign_of(JsonRow& out, const Exported<ItemPayment>& payment)
{
    out.dump_field_string(payment[DBRP::lowers] ? "-" : "+");
}

inline constexpr std::array<ExportColumn<ItemPayment>, 11> item_payments {{
    {"NumeroScadenza", value<&ItemPayment::instalment>},
    {"NumeroDocumento", DBRP::document},
    {"DataDocumento", DBRP::date},
    {"code_CausaleContabile", DBRP::reason},
    {"Segno", sign_of},
    {"Importo", DBRP::amount},
    {"DataCambio", DBRP::date},
    {"CoefficienteCambio", constant<1>},
    {"ImportoVC", DBRP::amount},
    {"Descrizione", DBRP::description},
    {"code_Azienda", company},
}};

// One instalment as scheduled, with the payments that instalments_of has set against it. What is
// paid and what is open aren't stored but follow from that list.
struct ItemInstalment {
    RecordView<DBPA::Stored> head;
    std::int32_t number;
    rules::Instalment scheduled;
    std::vector<ItemPayment> payments = {};

    rules::Dec paid() const
    {
        // Payments that lower the item count as paid, the others take back from it: 60 that lowers
        // and 10 that doesn't give 50 paid.
        rules::Dec sum;
        for (const ItemPayment& payment : payments) {
            const rules::Dec amount = payment.head[DBRP::amount].euro;
            sum = payment.head[DBRP::lowers] ? sum + amount : sum - amount;
        }
        return sum;
    }
    // Goes through the payments again at each call, so it is right while instalments_of is still
    // adding them. Of 100 scheduled with 50 paid, 50 is open. It falls below zero if more was paid
    // than scheduled.
    rules::Dec open() const { return scheduled.amount.euro - paid(); }
};
// The state of payment is the flag of the whole item, so each of its instalments shows the same
// one. It isn't worked out from what is open of the instalment.
inline constexpr std::array<ExportColumn<ItemInstalment>, 6> item_instalments {{
    {"NumeroRiga", value<&ItemInstalment::number>},
    {"AnDoc",
        [](JsonRow& out, const auto& instalment) {
            // Year, document and instalment joined by dashes: the second instalment of document
            // 145 of 2023 gives "2023-145-02". The number has at least two digits and isn't cut if
            // it has more.
            out.dump_field_string(std::string(instalment.characters(DBPA::year))
                                      .append("-")
                                      .append(instalment.characters(DBPA::document))
                                      .append(formatted("-%02d", instalment->number)));
        }},
    {"Data", [](JsonRow& out, const auto& instalment) { out.put(instalment->scheduled.due); }},
    {"Importo", [](JsonRow& out, const auto& instalment) { out.put(instalment->scheduled.amount.euro); }},
    {"Pagato", [](JsonRow& out, const auto& instalment) { out.put(instalment->paid()); }},
    {"val_StatoPagamento", DBPA::paid},
}};

// What was typed on the item pays its instalments one by one: each takes payments until nothing of it is
// open, and the last all that are left.
static std::vector<ItemInstalment> instalments_of(const WholeCard<DBPA::Stored, DBRP::Stored>& item)
{
    std::vector<ItemInstalment> instalments;
    // The number is taken from the size before the instalment is added, so the first gets 1.
    for (const rules::Instalment& scheduled : schedule_of(item.head))
        instalments.push_back({item.head, static_cast<std::int32_t>(instalments.size()) + 1, scheduled});
    // Taken only now that the vector has its full size: adding an instalment could move the others
    // and leave the iterator dangling. Payments added below grow a vector inside an instalment and
    // move none of them.
    auto instalment = instalments.begin();
    for (const auto& payment : item.rows) {
        // With an empty schedule there is no instalment to step from, and the loop below would go
        // past the end. Payments that came from an entry are passed over, so what they paid isn't
        // in the open amounts.
        if (instalments.empty() || payment[DBRP::entry] != 0)
            continue;
        // The next instalment is tried only when another payment turns up. With three instalments
        // of 100 and payments of 100, 60, 40 and 150, the first gets 100, the second 60 and 40,
        // and the third 150. The check for the last one comes first and keeps the iterator off the
        // end.
        while (instalment + 1 != instalments.end() && instalment->open().sign() == 0)
            ++instalment;
        // A payment goes whole to one instalment and is never split over two.
        instalment->payments.push_back({payment, item.head, instalment->number});
    }
    return instalments;
}

// The receiver makes such an item of the entry and its terms. Due dates agreed one by one it couldn't know.
static bool goes_with_its_entry(RecordView<DBPA::Stored> item)
{
    // The dates are worked out only for an item of the preset type. Such an item with no dates
    // filled in doesn't count as agreed.
    const bool agreed = item[DBPA::type] == DBPA::preset && !fill_scad_preimpo(item).empty();
    // Both tables of items decide by this. An item for which it is true stays out of dump_DBPA,
    // and its typed payments go out through dump_DBPA_pagamenti instead. Changing the rule for one
    // alone would lose payments or send them twice.
    return item[DBPA::entry] != 0 && !agreed;
}

// The text put around and between the instalments. The tabs and line breaks are only layout, but
// the brackets and commas are part of the JSON.
static constexpr RowsForm instalments_form {
    "\n\t\t\t\t[ ", "\n\t\t\t\t\t[ ", "\t\t\t\t],", "\t\t\t\t]", "\n\t\t\t\t]", ",\n", "\n"};
static constexpr RowsForm payments_form {"[ ", "\n\t\t\t\t\t\t[ ", " ],", " ]", " ]", ", ", "\n"};

void dump_DBPA(Export& run)
{
    // Three levels: items, their instalments, and the payments of each instalment.
    run.table({.names = {"QX_PartiteAperte", open_items,
                   {{"@rows",
                       {"QX_ScadenzePartiteAperte", item_instalments,
                           {{"@QX_PagamentiPartiteAperte", {"QX_PagamentiPartiteAperte", item_payments}}}}}}},
                  .shown = "Partite Aperte"},
        [&](Table& table) {
            const auto goes_alone = [&](const auto& item) {
                if (!goes_with_its_entry(item))
                    return true;
                // An item that stays out leaves the number of its entry behind, so the test has to
                // run over every item even though nothing is written for it. An entry that opened
                // two items is noted twice.
                run.gathered.opening_entries[run.company()].push_back(item[DBPA::entry]);
                return false;
            };
            table.each_card<DBRP::Stored>(DBPA::by_number, goes_alone, [&](const auto& card) {
                // Worked out once, then used both for the open amounts gathered below and for the
                // rows that are written, so the two agree.
                const std::vector<ItemInstalment> instalments = instalments_of(card);
                const Instalments::Item item {std::string(card.head.characters(DBPA::party)),
                    std::string(card.head.characters(DBPA::year)),
                    std::string(card.head.characters(DBPA::document))};
                // Notes what is still open of each instalment under its party, year and document.
                // Only items that go out here are noted. This happens before the item is written
                // and doesn't depend on it.
                for (const ItemInstalment& instalment : instalments)
                    run.gathered.instalments[run.company()].add(item, instalment.number, instalment.open());
                table.add(open_items, card.head, [&](JsonRow& out) {
                    out.rows(instalments_form, [&](JsonRows& rows) {
                        for (const ItemInstalment& instalment : instalments)
                            rows.add(item_instalments, instalment, [&](JsonRow& out) {
                                // The payments that instalments_of gave to this instalment, in the
                                // order in which the card had them.
                                out.rows(item_payments, instalment.payments, payments_form);
                            });
                    });
                });
            });
        });
    // The entries were noted in the order of the items, not in their own. They are sorted here,
    // for each company, once the table is through. Equal numbers stay side by side.
    for (auto& [company, entries] : run.gathered.opening_entries)
        std::ranges::sort(entries);
}

// These rows stand by themselves, so each one has to name the instalment that it pays, where the
// nested ones of dump_DBPA go by their place. The other columns are much the same in both lists
// and are best changed together.
inline constexpr std::array<ExportColumn<ItemPayment>, 12> later_payments {{
    {"@numrec", count},
    {"code_Scadenza",
        [](JsonRow& out, const auto& payment) {
            const auto& item = payment->item;
            // The reference of the document, then "~" and the instalment in at least two digits.
            // take below passes 1, so here it ends in "~01".
            out.dump_field_string(document_reference(item.characters(DBPA::party),
                                      item.characters(DBPA::year), item.characters(DBPA::document))
                + formatted("~%02d", payment->instalment));
        }},
    {"NumeroDocumento", DBRP::document},
    {"DataDocumento", DBRP::date},
    {"code_CausaleContabile", DBRP::reason},
    {"Segno", sign_of},
    {"Importo", DBRP::amount},
    {"DataCambio", DBRP::date},
    {"CoefficienteCambio", constant<1>},
    {"ImportoVC", DBRP::amount},
    {"Descrizione", DBRP::description},
    {"code_Azienda", company},
}};

// Typed on items that go out with the journal entries that opened them.
void dump_DBPA_pagamenti(Export& run)
{
    // Goes to the same table name as the payments nested in dump_DBPA, but as a table of its own
    // with the method "insert".
    run.table({.names = {"QX_PagamentiPartiteAperte", later_payments},
                  .shown = "Pagamenti Partite Aperte",
                  .method = "insert"},
        [&](Table& table) {
            // By the payments, of which few are typed: of the items there is one for each invoice.
            const auto take = [&](const auto& payment) {
                // A payment that belongs to an entry isn't one that was typed on the item.
                if (payment[DBRP::entry] != 0)
                    return;
                const auto item = run.find(DBPA::by_number(payment[DBRP::item]));
                // The opposite of the test in dump_DBPA, so a typed payment goes out in one place
                // only. One whose item is no longer found is left out. The terms aren't looked at
                // here: every payment is set against instalment 1.
                if (item && goes_with_its_entry(item))
                    table.add(later_payments, ItemPayment {payment, item, 1});
            };
            // The turns are named after the table of the items, although the records read are
            // those of the payments.
            table.each_turn(DBPA::code, [&] { table.each_in_turn(DBRP::by_item, take); });
        });
}

}
