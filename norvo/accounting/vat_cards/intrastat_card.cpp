// The card of an Intrastat record; its type is the section.
#include "common/vat-cards.h"
#include "database/records.h"
#include "norvo/accounting/vat_cards/intrastat.h"
#include "norvo/cards/card.h"
#include "norvo/cards/card_numbers.h"
#include "norvo/session/company_records.h"
#include "records/DBCF.h"
#include "records/DBDI.h"
#include "records/DBMG.h"
#include "records/TBTC.h"

namespace norvo {

std::int32_t NextDIRegNum()
{
    return next_card_number(SYST::last_intrastat);
}

std::string province_of_origin(RecordView<DBMG::Stored> article)
{
    return article.blank(DBMG::origin_province) ? company_record()[TBUT::UTpr]
                                                : article[DBMG::origin_province];
}

namespace {

// The section decides which of the paired fields the card fills: for sales the province of origin
// and the destination, for purchases the province of destination, the origin and the provenance.
// Each change of date, article or party refills the fields that hang on it.
class IntrastatCard final : public CardLogic {
    void rules(Rules& r) override
    {
        figures_follow = true;
        r.changed(DBDI::date, [this](CardLogic&) { return take_period(), 0; });
        r.changed(DBDI::article, [this](CardLogic&) { return take_from_article(), 0; });
        r.changed(DBDI::party, [this](CardLogic&) { return take_from_party(), 0; });
    }

    int stored_type() override { return stored()[DBDI::section]; }
    void to_card() override
    {
        // A stored card keeps its section and the goods it was made of.
        if (!card->is_new())
            return;
        stored().set(DBDI::section, type());
        // has_record_of in the generation finds the record of a row by these four numbers: a copy
        // that kept them would pass for the record of those goods.
        stored()
            .set(DBDI::document, 0)
            .set(DBDI::document_row, 0);  // a copy is typed: no goods stand behind it
        stored().set(DBDI::movement, 0).set(DBDI::movement_row, 0);
    }

    void new_card(bool copy) override
    {
        set(DBDI::number, NextDIRegNum());
        if (!copy)
            set(is_sale() ? DBDI::origin_province : DBDI::destination_province, company_record()[TBUT::UTpr]);
    }

    Heading heading() override
    {
        return {MGetString(text_id::DISC) + " " + std::to_string((*this)[DBDI::number]),
            find_record(DBCF::by_code(text(DBDI::party)))[DBCF::CFDE]};
    }

    RecordRef<DBDI::Stored> stored() const { return RecordRef<DBDI::Stored>(card->bytes()); }
    bool is_sale() const { return type() == DBDI::sales; }

    void take_period()
    {
        // A blank date leaves month 0, which mustn't reach quarter_of_month: (0 - 1) / 3 + 1 would
        // give quarter 1. May gives (5 - 1) / 3 + 1 = 2.
        const CalendarDate date = blank(DBDI::date) ? CalendarDate() : calendar_date((*this)[DBDI::date]);
        set(DBDI::month, date.month);
        set(DBDI::quarter, date.month ? quarter_of_month(date.month) : 0);
        set(DBDI::year, date.year);
    }

    // In these two a blank code finds a blank record, and so clears what it gave.
    void take_from_article()
    {
        const auto article = find_record(DBMG::by_code(text(DBDI::article)));
        // A code that is typed but not found leaves the other fields as they are.
        if (!article && !blank(DBDI::article))
            return;
        set(DBDI::customs_code, article[DBMG::customs_code]);
        // Without an article the province is emptied here, since province_of_origin would give the
        // company's own for a blank record.
        if (is_sale())
            set(DBDI::origin_province, article ? province_of_origin(article) : "");
        else
            set(DBDI::origin, article[DBMG::origin_country]);
    }

    void take_from_party()
    {
        const auto party = find_record(DBCF::by_code(text(DBDI::party)));
        if (!party && !blank(DBDI::party))
            return;
        set(DBDI::vat_number, party[DBCF::CFPI]);
        set(DBDI::country, party[DBCF::CFCI]);
        set(is_sale() ? DBDI::destination : DBDI::provenance, party[DBCF::CFCI]);
        set(DBDI::transport_mode, party[DBCF::transport_mode]);
        set(DBDI::delivery_terms, find_record(TBTC::by_code(party[DBCF::delivery_terms]))[TBTC::TCin]);
    }
};

}

std::unique_ptr<CardLogic> new_intrastat()
{
    return std::make_unique<IntrastatCard>();
}

}
