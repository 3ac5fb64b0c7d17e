/*
 * Looks up single records of the company's tables and hands their values to cards and
 * calculations. table_entry tells a missing record from a blank one, and the callers treat the two
 * differently.
 */
#include "norvo/trade/table_values.h"

#include "common/lists.h"
#include "kt4/base/text.h"
#include "norvo/cards/keys.h"
#include "norvo/session/session.h"
#include "records/DBCF.h"
#include "records/TBAI.h"
#include "records/TBPG.h"
#include "records/TBTC.h"
#include "records/TBUT.h"

#include <algorithm>
#include <optional>

template <class Of> static std::optional<Record<Of>> table_entry(const KeyValue<Of>& code)
{
    const auto found = norvo::record_with_key(Of::code, code.bytes());
    return found.empty() ? std::nullopt : std::optional(Record<Of>(found));
}

void PercIva(std::string_view code, StdPrc rate)
{
    // A blank code isn't looked up and gives rate 0, like an unknown one.
    const auto found = trim(code).empty() ? std::nullopt : table_entry(TBAI::by_code(code));
    rate = found ? (*found)[TBAI::rate] : rules::Dec();
}

// ---- Payment terms

Result xx_fill_scadenze(DayNumber document, const rules::LireEuro& taxable, const rules::LireEuro& vat,
    std::span<const std::byte> terms, std::vector<rules::Instalment>& list, int day)
{
    list = fill_scadenze(document, taxable, vat, payment_terms(terms), day);
    return static_cast<std::int32_t>(list.size());
}

Result SetCondPag(std::string_view partner, std::string& terms, RecordBytes card)
{
    Record<DBCF::Stored> found;
    const auto code = DBCF::by_code(partner);
    // On failure `terms` and `card` keep what they had.
    if (const Result read = ZRTGetRecordFromKey(DBCF::code, code.number, code.bytes(), found); !read.ok())
        return read;
    terms = found[DBCF::payment];
    // Copies no more than the smaller of the two sizes, so an empty `card`, the default, gets
    // nothing.
    std::copy_n(found.bytes().begin(), std::min(card.size(), DBCF::record_length), card.begin());
    return 0;
}

// ---- Others

void xxtc_has_changed(
    std::string_view code, norvo::FormValues& form, norvo::FieldId first, norvo::FieldId second)
{
    // A blank code gives a blank record, which empties the fields; an unknown code gives none, and
    // the fields keep their text.
    const auto terms = trim(code).empty() ? Record<TBTC::Stored>() : table_entry(TBTC::by_code(code));
    if (!terms)
        return;
    form.set_text(first, (*terms)[TBTC::TCDE]);
    if (second)
        form.set_text(second, (*terms)[TBTC::TCes]);
}

void get_inizio_fine_esercizio(DayNumber& start, DayNumber& end, bool previous)
{
    Record<TBUT::Stored> company;
    // Record numbers begin one higher than the company's: company 0 is in record 1.
    const Result read = ZRTGetRecordFromRecID(TBUT::code, norvo::zrt_udp.company + 1, company);
    if (!read.ok()) {
        ignore(
            ZRTAdd_Internal_Err(TBUT::code, read, id("UTIF"), {}), "the log is for those who look into it");
        return;
    }
    start = company[previous ? TBUT::UTIP : TBUT::UTIC];
    end = company[previous ? TBUT::UTFP : TBUT::UTFC];
}
