#include "norvo/trade/table_values.h"

#include "kt4/base/memory.h"
#include "norvo/cards/keys.h"
#include "norvo/session/field_text.h"
#include "norvo/session/session.h"
#include "records/DBCF.h"
#include "records/TBAI.h"
#include "records/TBPG.h"
#include "records/TBTC.h"
#include "records/TBUT.h"

#include <algorithm>
#include <array>

using norvo::field_text;
using norvo::padded;
using norvo::record_with_key;

void PercIva(std::string_view code, StdPrc rate)
{
    const auto found = record_with_key(id("TBAI"), key_bytes(padded(code, TBAI::AICD)));
    rate = found.empty() ? rules::Dec() : rules::Dec(TBAI::AIal.in(std::span<const std::byte>(found)));
}

// ---- Payment terms

rules::PaymentTerms payment_terms(std::span<const std::byte> record)
{
    const auto number = [record](std::size_t place) { return load_little<std::int16_t>(&record[place]); };
    const auto value = [&](const Field& field) { return number(field.offset); };
    constexpr int one_by_one = 2;
    rules::PaymentTerms terms;
    terms.instalments = value(TBPG::CPnr);
    terms.own_intervals = value(TBPG::CPTI) == one_by_one;
    terms.due_day = static_cast<rules::DueDay>(value(TBPG::CPTG));
    terms.fixed_day = value(TBPG::CPGF);
    terms.excluded_months = {value(TBPG::CPm1), value(TBPG::CPm2)};
    terms.vat = value(TBPG::CPca);
    for (std::size_t i = 0; i < rules::most_instalments; ++i) {
        terms.intervals[i] = number(TBPG::CPI1.offset + i * TBPG::CPI1.length);
        const std::size_t share = TBPG::CPQ1.offset + i * TBPG::CPQ1.length;
        terms.percentages[i] = record.subspan(share, TBPG::CPQ1.length);
    }
    return terms;
}

Result xx_fill_scadenze(DayNumber document, const rules::LireEuro& taxable, const rules::LireEuro& vat,
    std::span<const std::byte> terms, std::vector<rules::Instalment>& list, int day)
{
    list = rules::instalments(document, taxable, vat, payment_terms(terms), day);
    return static_cast<std::int32_t>(list.size());
}

Result SetCondPag(std::string_view partner, std::string& terms, RecordBytes card)
{
    std::array<std::byte, DBCF::record_length> record;
    const Result read = ZRTGetRecordFromKey(id("DBCF"), 1, key_bytes(padded(partner, DBCF::CFCD)), record);
    if (!read.ok())
        return read;
    terms = field_text(DBCF::CFpg.in(std::span<const std::byte>(record)));
    std::ranges::copy(std::span(record).first(std::min(card.size(), record.size())), card.begin());
    return 0;
}

// ---- Others

void xxtc_has_changed(
    std::string_view code, norvo::FormValues& form, norvo::FieldId first, norvo::FieldId second)
{
    const bool none = trim(code).empty();
    const auto found
        = none ? std::vector<std::byte>() : record_with_key(id("TBTC"), key_bytes(padded(code, TBTC::TCCD)));
    if (found.empty() && !none)
        return;
    const auto write = [&](norvo::FieldId field, const Field& description) {
        form.set_text(field, none ? std::string() : field_text(description.in(std::span(found))));
    };
    write(first, TBTC::TCDE);
    if (second)
        write(second, TBTC::TCes);
}

void get_inizio_fine_esercizio(DayNumber& start, DayNumber& end, bool previous)
{
    std::vector<std::byte> company(norvo::zrt_udp.company_record.size());
    const Result read = ZRTGetRecordFromRecID(id("TBUT"), norvo::zrt_udp.company + 1, company);
    if (!read.ok()) {
        ignore(
            ZRTAdd_Internal_Err(id("TBUT"), read, id("UTIF"), {}), "the log is for those who look into it");
        return;
    }
    const auto day = [&company](const Field& field) {
        return load_little<DayNumber>(field.in(std::span(company)).data());
    };
    start = day(previous ? TBUT::UTIP : TBUT::UTIC);
    end = day(previous ? TBUT::UTFP : TBUT::UTFC);
}
