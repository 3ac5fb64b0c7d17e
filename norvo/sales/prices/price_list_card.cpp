// A price list. Its prices are records of their own, which come and go with it.
#include "common/corrections.h"
#include "common/documents.h"
#include "common/errors.h"
#include "common/quotes.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/cards/card.h"
#include "norvo/cards/form_services.h"
#include "norvo/prints/job.h"
#include "norvo/sales/prices/price_cards.h"
#include "norvo/session/alerts.h"
#include "norvo/session/records.h"
#include "norvo/trade/listed_prices.h"
#include "norvo/trade/missing_rates.h"
#include "norvo/trade/trade_head.h"
#include "norvo/warehouse/jobs/price_variation.h"
#include "records/DBCF.h"
#include "records/DBLI.h"
#include "records/DBLP.h"
#include "records/DBMG.h"

#include <optional>
#include <set>

namespace norvo {

namespace {

using namespace DBLI;
using DBLI::FM01::origin;

constexpr Code vary_button = id("xbut");

// The steps are counted by the articles, since write_zero_prices gives a list one price for each.
// The commit comes only when each removal went well and the scan came to its end.
Result delete_prices(std::int32_t list)
{
    PleaseWait wait(MGetString(text_id::CALI), get_num_in_file(DBMG::code));
    Transaction transaction;
    auto prices = scan(DBLP::by_list(list));
    for (const auto& price : prices) {
        wait.step();
        if (const Result removed = remove_record(price); !removed.ok())
            return removed;
    }
    return prices.result().ok() ? transaction.commit() : prices.result();
}

// What an earlier list of that number may have left goes first.
Result write_zero_prices(std::int32_t list, std::string_view in_currency)
{
    if (const Result cleared = delete_prices(list); !cleared.ok())
        return cleared;
    PleaseWait wait(MGetString(text_id::GELI), get_num_in_file(DBMG::code));
    // One record serves for all articles: only its article changes, and the price keeps the zero
    // of a fresh record.
    Record<DBLP::Stored> price;
    price.set(DBLP::price_list, list).set(DBLP::currency, in_currency);
    auto articles = scan(DBMG::by_code());
    for (const auto& article : articles) {
        wait.step();
        if (const Result written = store_record(price.set(DBLP::article, article[any_card::number]), 0);
            !written.ok())
            return written;
    }
    return articles.result();
}

// Each price is turned from the currency that it carries, not from the list's former one, and
// price and currency are stored together. After a stop halfway, a second run reads the prices
// already turned as being in the new currency.
Result exchange_prices(std::int32_t list, const std::string& to)
{
    PleaseWait wait(MGetString(text_id::GELI), get_num_in_file(DBMG::code));
    const auto rates = exchange_rates(to);
    auto prices = scan(DBLP::by_list(list));
    for (auto& price : prices) {
        wait.step();
        const rules::LireEuro now = exchanged(
            price[DBLP::price], exchange_rates(price[DBLP::currency]), rates, rules::Figure::unit_price);
        if (const Result written
            = store_record(price.set(DBLP::price, now).set(DBLP::currency, to), price.id);
            !written.ok())
            return written;
    }
    return prices.result();
}

// A save goes through several methods: check may refuse, before_save notes what the card was and
// takes the rates, writing makes or changes the prices, and after_save opens the variation of
// prices. The last two rely on what before_save has put into the fields at the end of the class.
class PriceListCard final : public CardLogic {
    void rules(Rules& r) override
    {
        r.required(LINR, refusal::code_missing).unique(LINR, refusal::code_taken).markup(LISC);
        r.changed(LILR, [this](CardLogic&) { return check_reference(); });
        r.on({origin}, [this](CardLogic&) { lilr_disable(); });
    }

    void new_card(bool) override
    {
        set(origin, (*this)[LITR] + 1);
        // Blank rates make take_rates fetch them at the first save.
        clear(lire_rate);
        clear(exchange_rate);
        clear(for_some_goods);
    }
    void to_form(bool) override { set(origin, (*this)[LITR] + 1); }

    // The form counts LITR from one, the record from zero: an origin of 3 becomes 2, and 0 stays
    // 0. LITR is set first, since the fields and the button are opened by it.
    void lilr_disable()
    {
        set(LITR, std::max(0, (*this)[origin] - 1));
        allow({LILR}, (*this)[LITR] == from_another_list);
        allow({LISC}, !blank(LITR));
        press(vary_button, can_vary());
    }

    std::int32_t check_reference() const
    {
        if (blank(LILR))
            return 0;
        // Before the look into the archive, where a new list isn't yet: one based on itself would
        // else be refused for an unknown base.
        if (is_made_of_itself())
            return refusal::list_based_on_itself;
        return has_record(by_number((*this)[LILR])) ? 0 : refusal::wrong_base_list;
    }

    // Straight, or by way of others: their prices would move on at each save of an article.
    bool is_made_of_itself() const
    {
        // The numbers already met stop the walk in a ring that this list isn't part of. For list 3
        // based on 5, the way 5, 7, 3 ends in true; 5, 7, 5 ends at the second 5 in false.
        std::set<int> passed;
        auto list = (*this)[LILR];
        while (list != (*this)[LINR] && passed.insert(list).second) {
            const auto base = find_record(by_number(list));
            if (base[LITR] != from_another_list)
                return false;
            list = base[LILR];
        }
        return list == (*this)[LINR];
    }

    std::int32_t may_delete(std::int32_t list) override
    {
        const std::int32_t number = record_by_id<DBLI::Stored>(list)[LINR];
        for (const auto& party : scan(DBCF::by_code()))
            if (party[DBCF::CFli] == number && !party[any_card::deleted])
                return warning::customers_have_list;
        // A reference counts only while the other list's LITR says that it is used; a number left
        // in LILR isn't enough.
        for (const auto& other : scan(by_number()))
            if (other[LITR] == from_another_list && other[LILR] == number && !other[any_card::deleted])
                return warning::lists_made_of_it;
        return 0;
    }

    // The list's own number may have been typed after its reference.
    std::int32_t check() override
    {
        const std::string code = text(currency);
        if (has_other_currency() && lacks_rate(code))
            return refuse_at(currency, refusal::currency_without_rate);
        if (const auto refused = (*this)[LITR] == from_another_list ? check_reference() : 0)
            return refuse_at(LILR, refused);
        // The warning is given only if the old or the new currency is foreign. has_prices comes
        // last, since it may read the whole list.
        const bool is_exchanged = has_other_currency()
            && (rules::is_foreign(code) || rules::is_foreign(record_by_id<Stored>(card->id())[currency]));
        return is_exchanged && has_prices() ? refuse_at(currency, warning::list_prices_exchanged) : 0;
    }

    bool has_prices() const
    {
        auto prices = scan(DBLP::by_list((*this)[LINR]));
        for (const auto& price : prices)
            if (price[DBLP::price] != ::rules::LireEuro())
                return true;
        // In doubt the list has prices, so a scan that failed leads to the warning.
        return !prices.result().ok();
    }

    // Its prices follow.
    bool has_other_currency() const
    {
        // This compares the card with the stored record, so it must be asked before the save.
        // before_save keeps the answer for writing.
        return !card->is_new() && record_by_id<Stored>(card->id())[currency] != text(currency);
    }

    void before_save() override
    {
        is_first_save = card->is_new();
        exchanges_prices = has_other_currency();
        former = record_by_id<Stored>(card->id());
        if (is_first_save || exchanges_prices)
            take_rates();
    }

    // Its prices follow others at the rate at which they were made. The other installation says its own.
    void take_rates()
    {
        // A rate that was typed stays. With 1.10 stored, 1.15 on the card is kept, while 1.10 or a
        // blank is replaced by the rate of the card's currency.
        if (!blank(exchange_rate) && (*this)[exchange_rate] != former[exchange_rate])
            return;
        const ::rules::LireEuro rates = exchange_rates(text(currency));
        set(lire_rate, rates.lire);
        set(exchange_rate, rates.euro);
    }

    Result writing() override
    {
        // A new list gets just a zero price for each article here; after_save then opens the
        // variation for it.
        if (is_first_save)
            return write_zero_prices((*this)[LINR], text(currency));
        const Result followed = follow_rule();
        return followed.ok() && exchanges_prices ? exchange_prices((*this)[LINR], text(currency)) : followed;
    }

    Result follow_rule() const
    {
        std::optional<PleaseWait> wait;  // only where there is something to do
        return follow_new_rule(former, [&] {
            if (!wait)
                wait.emplace(MGetString(text_id::GELI), get_num_in_file(DBMG::code));
            wait->step();
        });
    }

    bool can_vary() const
    {
        return window && !blank(LITR) && permitted_from_id(VARL::Options::code, right::any);
    }

    // The prices that it is made of have changed since. A save brings them by itself.
    void command(Code object, int) override
    {
        if (object != vary_button)
            return;
        // The save ends in after_save, which opens the variation; opening it here too would do so
        // twice.
        if (holder->arch_modified())
            holder->save_and_stay();
        else
            vary_prices(0);
    }

    void after_save(bool) override { vary_prices(is_first_save ? (*this)[LINR] : 0); }

    // It opens once the card has shown itself again, so that it stands in front.
    void vary_prices(std::int32_t new_list)
    {
        if (!can_vary())
            return;
        VARL::Options g_varl;
        g_varl.destination = VARL::Destination::list;
        g_varl.destination_list = (*this)[LINR];
        g_varl.starts_from = VARL::StartsFrom::another;
        // The numbers of LITR and of VARL::Origin must stay alike: the cast takes one for the
        // other.
        g_varl.origin = static_cast<VARL::Origin>((*this)[LITR]);
        g_varl.origin_list = (*this)[LITR] == from_another_list ? (*this)[LILR] : 0;
        g_varl.variation = text(LISC);
        g_varl.euro_step = (*this)[euro_step];
        g_varl.lire_step = (*this)[lire_step];
        g_varl.rounding = (*this)[rounding] == down ? VARL::Rounding::down : VARL::Rounding::up;
        // Copies, as this runs after the method and its options are gone.
        when_idle([g_varl, new_list] { open_varl(g_varl, new_list); });
    }

    // The number is noted while the record can still be read; after_delete needs it to find the
    // prices.
    void before_delete(std::int32_t id) override { listino_da_cancellare = record_by_id<Stored>(id)[LINR]; }
    void after_delete() override
    {
        // The list is gone by now, so a failure can be told but no longer stops anything.
        ignore(tell_failure(delete_prices(listino_da_cancellare), MGetString(text_id::LIno)),
            "it has been told");
    }

    Heading heading() override
    {
        const std::string name
            = blank(LINR) ? "" : MGetString(text_id::LInr, {std::to_string((*this)[LINR])});
        return blank(description) ? Heading {name} : Heading {text(description), name};
    }

    Record<Stored> former;  // as it was before the save
    bool is_first_save = false;
    bool exchanges_prices = false;
    std::int32_t listino_da_cancellare = 0;
};

}

std::unique_ptr<CardLogic> new_price_list_card()
{
    return std::make_unique<PriceListCard>();
}

void price_lists_list(ListLogic& list)
{
    list.value = [](ConstBytes record) { return std::to_string(RecordView<Stored>(record)[LINR]); };
    list.none_called = "Nessun listino";
}

}
