// A framework agreement: the quantities and prices of some articles, for a time.
#include "common/errors-sales.h"
#include "common/errors.h"
#include "database/records.h"
#include "norvo/cards/card_numbers.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/first_question.h"
#include "norvo/cards/rows.h"
#include "norvo/sales/document.h"
#include "norvo/sales/prices/agreement_import.h"
#include "norvo/sales/prices/price_cards.h"
#include "norvo/trade/article_lookup.h"
#include "norvo/trade/purchase_prices.h"
#include "norvo/trade/sale_prices.h"
#include "records/DBAC.h"
#include "records/DBRQ.h"

namespace norvo {

namespace {

using namespace DBAC;
using DBAC::FM02::alternative_code;
using DBAC::FM02::description;

constexpr Code import_button = id("xbut");

void show_article(Row& row)
{
    const auto article = find_record(DBMG::by_code(row[DBRQ::article]));
    // article_typed compares the article it finds next with this code, to tell whether the row has
    // got another one.
    row.extra<TakenArticle>().code = row[DBRQ::article];
    row.set(alternative_code, article[DBMG::alternative_code]);
    row.set(description, article[DBMG::description]);
}

// What the customer usually pays. An offer ends before an agreement does.
rules::UnitTerms usual_terms(const Article& article, std::string_view customer)
{
    // A sale of one row that nobody saves: the class terms are put on a document's row, so they
    // are worked out on this one and read back.
    Document sale;
    sale.head.set(DBDF::party, customer);
    Record<DBRI::Stored>& row = sale.rows.emplace_back();
    const std::int32_t list = find_record(DBCF::by_code(customer))[DBCF::CFli];
    row.set(DBRI::article, article[DBMG::MGCD]).set(DBRI::unit, article[DBMG::unit]);
    // Today's price counts, whatever day the agreement starts. With the article's own discount it
    // stands where lookforclasco returns 0.
    row.set(DBRI::price, price_in_force(article, list, today())).set(DBRI::discount, article[DBMG::discount]);
    DocumentTrade trade(sale);
    if (lookforclasco(trade) != 0)
        take_class_terms(trade, trade.row(0));
    return {row[DBRI::price], row[DBRI::discount]};
}

// What a row proposes for the agreement's customer, or for its supplier.
struct Side {
    FieldId party;
    TypedField<DBRQ::Stored, rules::LireEuro> price;
    TypedField<DBRQ::Stored, std::string> discount;
    // follow asks it for the former party too. If that party's price has changed since, the answer
    // isn't what the row holds any more, and the row counts as typed.
    rules::UnitTerms (*usual)(const Article& article, std::string_view party);

    void propose(Row& row, const Article& article, std::string_view to) const
    {
        const rules::UnitTerms terms = usual(article, to);
        row.set(price, terms.price);
        row.set(discount, terms.discount);
    }
};
constexpr Side sale {ACcl, DBRQ::sale_price, DBRQ::sale_discount, usual_terms};
constexpr Side purchase {ACfo, DBRQ::purchase_price, DBRQ::purchase_discount, proposed_purchase};

void ac_scrivo_riga(
    Row& row, const Article& article, const std::string& customer, const std::string& supplier)
{
    if (row.blank(DBRQ::quantity))  // else its article is corrected
        row.set(DBRQ::quantity, 1);
    // Another article replaces both prices and both discounts, typed ones too.
    purchase.propose(row, article, supplier);
    sale.propose(row, article, customer);
}

// Beside the parties in its fields, the card keeps those that its rows were last priced for. A
// change can so be compared with the former party before the rows follow it.
class AgreementCard final : public CardLogic {
    void rules(Rules& r) override
    {
        r.required(ACCD, refusal::code_missing).unique(ACCD, refusal::code_taken);
        // The comma makes the rule return 0, which refuses nothing.
        r.starts_with(proposed, yes).changed(ACcl, [this](CardLogic&) { return follow(sale, customer), 0; });
        // Made with a supplier for what it costs, it may be meant for some sales only.
        r.changed(
            ACfo, [this](CardLogic&) { return set(proposed, blank(ACfo)), follow(purchase, supplier), 0; });
    }

    void row_rules(RowRules& r) override
    {
        r.clears(DBRQ::article).changed(DBRQ::article, [this](Row& row) { return article_typed(row); });
        r.on({DBRQ::article}, show_article).discount(DBRQ::purchase_discount).discount(DBRQ::sale_discount);
        r.saving(DBRQ::quantity,
            [](Row& row) { return row.blank(DBRQ::quantity) ? warning::row_without_quantity : 0; });
    }

    // What was proposed for the party before; typed prices stay.
    void follow(const Side& side, std::string& party)
    {
        const std::string former = std::exchange(party, text(side.party));
        for (Row& row : rows()) {
            const Article article = find_record(DBMG::by_code(row[DBRQ::article]));
            // Price and discount must both match. If the former customer's terms are 10,00 without
            // a discount, a row with just these takes the new customer's; one at 10,00 with a
            // typed 5% keeps both.
            if (side.usual(article, former) == rules::UnitTerms {row[side.price], row[side.discount]})
                side.propose(row, article, party);
        }
    }

    std::int32_t article_typed(Row& row)
    {
        Article article;
        if (const Result found = find_sold_article(row[DBRQ::article], article); !found.ok())
            return found;
        // The same article, perhaps written in another way: its code is put as the archive has it,
        // and the row's prices stay.
        if (row.extra<TakenArticle>().code == article[DBMG::MGCD])
            return row.set(DBRQ::article, article[DBMG::MGCD]), 0;
        // A kit may stand on a page more than once, and gets neither a quantity nor prices
        // proposed.
        const bool is_kit = article[DBMG::kind] == DBMG::kit;
        if (!is_kit && is_on_page_of(row, article[DBMG::MGCD]))
            return refusal::article_on_page;
        row.set(DBRQ::article, article[DBMG::MGCD]);
        if (!is_kit)
            ac_scrivo_riga(row, article, text(ACcl), text(ACfo));
        return 0;
    }

    // An agreement may have thousands of rows: an article is looked for among the hundred around its own.
    bool is_on_page_of(const Row& row, std::string_view article) const
    {
        constexpr int page = 100;
        // Rows count from 1 and pages are fixed: for row 250, 249 / 100 * 100 + 1 is 201, so 201
        // to 300 are looked through.
        const int first = (row.number() - 1) / page * page + 1;
        for (int number = first; number < first + page && number <= rows().count(); ++number) {
            if (number != row.number() && rows()[number][DBRQ::article] == article)
                return true;
        }
        return false;
    }

    std::int32_t check() override
    {
        // An empty end means that there is none. An agreement may end on the day it starts.
        const bool ends_before = !blank(ACal) && (*this)[ACal] < (*this)[ACda];
        return ends_before ? refuse_at(ACal, refusal::end_before_start) : 0;
    }
    std::int32_t checked() override { return ask_before_save(*this, question_about_others(), ACda); }

    // A document proposes one agreement alone.
    std::string question_about_others() const
    {
        const auto before = card->is_new() ? Found<Stored>() : record_by_id<Stored>(card->id());
        // Saving again doesn't repeat the question while customer and days are those of a stored
        // agreement that was proposed already.
        const bool was_seen = before[proposed] && before[ACcl] == text(ACcl) && before[ACda] == (*this)[ACda]
            && before[ACal] == (*this)[ACal];
        if (was_seen || !(*this)[proposed] || blank(ACcl))
            return {};
        // Two periods share a day exactly when one begins within the other, so the loop asks it
        // both ways. For 10 to 20 against 5 to 12, 10 lies in the other; against one from 15
        // without an end, 15 lies in 10 to 20.
        const auto begins_within = [](DayNumber start, DayNumber from, DayNumber to) {
            return start >= from && (to == 0 || start <= to);
        };
        for (const auto& other : scan(DBAC::by_code())) {
            const DayNumber from = (*this)[ACda], other_from = other[ACda];
            if (other.id == card->id() || other[any_card::deleted] || !other[proposed]
                || other[ACcl] != text(ACcl)
                || !(begins_within(from, other_from, other[ACal])
                    || begins_within(other_from, from, (*this)[ACal])))
                continue;
            return "Questo cliente ha già l'accordo automatico " + other[ACCD] + " negli stessi giorni. "
                + (from == other_from ? "Iniziano insieme, e nessuno dei due vale da sé"
                                      : "Da sé vale solo quello iniziato per ultimo")
                + ": perché valgano tutti i prezzi, scrivili in un accordo solo. Vuoi continuare ugualmente?";
        }
        return {};
    }

    static std::int32_t NextACNum() { return next_card_number(SYST::last_agreement); }
    void new_card(bool copy) override
    {
        set(ACNI, NextACNum());
        to_form(copy);
    }
    void to_form(bool) override
    {
        // Both are taken anew with each record: follow would otherwise compare its rows with the
        // terms of the card before.
        customer = text(ACcl);
        supplier = text(ACfo);
        is_locked = false;
    }
    void locked() override { is_locked = true; }
    void idle() override { press(import_button, is_locked); }

    void command(Code object, int) override
    {
        // Read before the file dialog opens: the key may be up again when that closes.
        const bool names_agreements = platform::held_modifiers() & platform::modifier::command;
        if (object != import_button || !is_locked)
            return;
        const auto file = choose_agreement_file();
        // The import changes the stored agreement, found by its code, so what the form holds has
        // to be saved first. If that fails, nothing is imported.
        if (!file || !holder->save_and_stay())
            return;
        const Result last
            = names_agreements ? special_importa_accordo(*file) : importa_accordo(*file, text(ACCD));
        if (last > 0)
            open_card_window(*archive)->show_record(last);
    }

    std::string customer, supplier;  // whose prices the rows propose
    bool is_locked = false;
};

}

std::unique_ptr<CardLogic> new_agreement_card()
{
    return std::make_unique<AgreementCard>();
}

}
