// Most tables need no more than their source in data/archives; the rules of the others are here.
#include "norvo/tables/area.h"

#include "kt4/base/date.h"
#include "kt4/base/memory.h"
#include "norvo/cards/keys.h"
#include "norvo/session/field_text.h"
#include "norvo/session/key_strokes.h"
#include "norvo/tables/payment_terms.h"
#include "norvo/tables/users.h"
#include "records/DBCF.h"
#include "records/TBAI.h"
#include "records/TBCC.h"
#include "records/TBCM.h"
#include "records/TBCP.h"
#include "records/TBCR.h"
#include "records/TBCT.h"
#include "records/TBLQ.h"
#include "records/TBMA.h"
#include "records/TBNC.h"
#include "records/TBQC.h"
#include "records/TBRG.h"
#include "records/TBRV.h"
#include "records/TBSC.h"
#include "records/TBTD.h"
#include "records/TBUT.h"
#include "records/TBVA.h"
#include "records/TBXE.h"
#include "records/TBXF.h"
#include "rules/account_code.h"
#include "rules/decimal.h"
#include "rules/settings.h"

#include <algorithm>

namespace norvo {

// The refusals that the rules below give back. A rule that returns a number answers 0 to accept; a
// test names its refusal beside its condition.
static constexpr std::int32_t not_in_table = -2015;
static constexpr std::int32_t upper_level_missing = -2025;
static constexpr std::int32_t code_too_short = -2073;
static constexpr std::int32_t group_missing = -2110;
static constexpr std::int32_t begins_with_digit = -2115;
static constexpr std::int32_t wants_sub_account = -2139;
static constexpr std::int32_t year_ends_before_start = -2176;
static constexpr std::int32_t year_too_long = -2177;
static constexpr std::int32_t not_a_sub_account = -2183;
static constexpr std::int32_t ends_with_dot = -2184;
static constexpr std::int32_t is_fixed_account = -2186;
static constexpr std::int32_t outside_thousand = -2187;
static constexpr std::int32_t wants_document_reason = -2188;
static constexpr std::int32_t not_created_here = -2309;
static constexpr std::int32_t settlement_is_final = -2328;
static constexpr std::int32_t outside_hundred = -2330;

// The description of the entry that another one belongs to; nothing when there is none.
static void show_upper(CardLogic& card, std::string code, const Field& description, FieldId shown)
{
    // Keys are looked up at full width, so "01" in a key of six becomes "01" and four blanks. An
    // empty code becomes a key of blanks. The checks on codes later read the shown field and take
    // a blank there for a missing upper entry, so an upper entry also needs a description to be
    // recognised.
    code.resize(key_field(*card.archive).length, ' ');
    const auto upper = record_with_key(card.archive->code, key_bytes(code));
    card.set_text(shown, upper.empty() ? "" : to_utf8(stored_text(description.in(std::span(upper)))));
}

static std::int16_t stored_number(const Field& field, std::span<const std::byte> record)
{
    // For records outside the card, such as the company's or one just looked up, whose numbers are
    // two bytes with the low one first.
    return load_little<std::int16_t>(field.in(record).data());
}

// ---- Companies and accounting

namespace {

class Company : public CardLogic {
    void rules(Rules& r) override;
    bool key(const platform::Event& event) override;
};

// A fiscal year counts at most 24 months, by the calendar.
std::int32_t check_year(DayNumber start, DayNumber end)
{
    // A year with one date still to be typed is accepted; it is checked again when the other date
    // changes.
    if (!start || !end)
        return 0;
    if (end < start)
        return year_ends_before_start;
    const CalendarDate from = calendar_date(start);
    const CalendarDate to = calendar_date(end);
    // Counts months from first to last and ignores the days. January 2023 to December 2024 gives
    // 12 + 11 = 23 and passes, as that is 24 months with both ends; January 2025 would give 24 and
    // be refused.
    return (to.year - from.year) * 12 + to.month - from.month > 23 ? year_too_long : 0;
}

void Company::rules(Rules& r)
{
    using namespace TBUT;
    r.enable({UTCG, UTNM, UTDN, UTSE, UTCN, UTPN}, UTPF, yes);
    r.enable({UTC2, UTC3, UTC4, UTA2, UTA3, UTA4, UTR2, UTR3, UTR4}, UTAI, yes);
    // Any of the four dates can spoil its year, so they share one check of both years. A refusal
    // of the first pair is given before the second is looked at.
    for (const FieldId date : {UTIC, UTFC, UTIP, UTFP})
        r.changed(date, [this](CardLogic&) {
            const auto day = [this](FieldId field) { return static_cast<DayNumber>(number(field)); };
            const std::int32_t refusal = check_year(day(UTIC), day(UTFC));
            return refusal ? refusal : check_year(day(UTIP), day(UTFP));
        });
    // Goods go where the chosen customer has his address.
    r.lookup(UTKD, id("DBCF"),
        {{DBCF::CFDE, UTD1}, {DBCF::CFDX, UTD2}, {DBCF::CFin, UTID}, {DBCF::CFlo, UTLD}, {DBCF::CFcp, UTCD},
            {DBCF::CFpr, UTPD}});
    // With the customer's code emptied, the address taken from him is emptied too. While there is
    // a code the fields are left as they are.
    r.changed(UTKD, [this](CardLogic&) {
        for (const FieldId field : {UTD1, UTD2, UTID, UTLD, UTCD, UTPD})
            if (blank(UTKD))
                set_text(field, "");
        return 0;
    });
}

// The code is part of other programs' files: it opens only on request.
bool Company::key(const platform::Event& event)
{
    // Any other key is answered with false, as not used here. Command with the up arrow opens the
    // code field.
    if (key_is_cmd_arrow(event) != up_arrow)
        return false;
    allow({TBUT::UTCO}, true);
    return true;
}

std::unique_ptr<CardLogic> new_company()
{
    return std::make_unique<Company>();
}

void vat_rate_rules(CardLogic&, Rules& r)
{
    r.starts_with(TBAI::AIel, 1).starts_with(TBAI::AIrc, no);
}

void vat_register_rules(CardLogic&, Rules& r)
{
    // Read at each call and not kept, so the rules follow the company record as the session holds
    // it at that moment.
    const auto company = [] { return std::span<const std::byte>(zrt_udp.company_record); };
    // UTAI is the same switch that opens the further activities on the company's card: without
    // them there is nothing to choose here.
    r.on({TBRV::RVCA},
        [=](CardLogic& card) { card.allow({TBRV::RVCA}, stored_number(TBUT::UTAI, company()) == yes); });
    // A blank activity is accepted; otherwise it must be one of the company's four. The stored
    // bytes are compared, so both fields must have the same width.
    r.test(
        TBRV::RVCA,
        [=](CardLogic& card) {
            const auto is_the_one = [&](const Field& activity) {
                return std::ranges::equal(activity.in(company()), card.value(TBRV::RVCA));
            };
            return card.blank(TBRV::RVCA) || is_the_one(TBUT::UTC1) || is_the_one(TBUT::UTC2)
                || is_the_one(TBUT::UTC3) || is_the_one(TBUT::UTC4);
        },
        not_in_table);
}

void accounting_reason_rules(CardLogic&, Rules& r)
{
    using namespace TBCC;
    r.starts_with(CApa, 1).starts_with(CATI, 1).starts_with(CAGI, no).starts_with(CAin, no);
    // Types 2 to 6 turn CAGI on and the others turn it off. It is set again at each change of
    // type, which overwrites a choice made by hand.
    r.changed(CATI, [](CardLogic& card) {
        const bool has_vat = card.number(CATI) >= 2 && card.number(CATI) <= 6;
        card.set_number(CAGI, has_vat ? yes : no);
        return 0;
    });
    // Each account gets a test of its own, which keeps its field by value because the loop
    // variable is gone when the test runs. Only the two upper kinds are refused here, while a
    // category's account must be exactly a sub-account.
    for (const FieldId account : {CAD1, CAD2, CAD3, CAD4, CAD5, CAD6, CAD7, CAD8, CAD9, CAD0, CAA1, CAA2,
             CAA3, CAA4, CAA5, CAA6, CAA7, CAA8, CAA9, CAA0})
        r.test(
            account,
            [account](CardLogic& card) {
                const auto kind = rules::account_kind(card.text(account));
                return kind != rules::AccountKind::master && kind != rules::AccountKind::account;
            },
            wants_sub_account);
}

// What was printed in its final form stays as it was.
class VatSettlement : public CardLogic {
    void to_form(bool copy) override;
};

void VatSettlement::to_form(bool copy)
{
    using namespace TBLQ;
    using namespace TBLQ::FM01;
    constexpr std::int64_t is_final = 1;
    // A copy is a new settlement that is not yet final. Its state must be cleared before the lock
    // below reads it, or the copy of a final one would be locked as well.
    if (copy) {
        set_number(LQst, 0);
        set_number(LQsd, 0);
    }
    // Only the lowest bit of LQst counts: 1 and 3 lock the card, 0 and 2 leave it open.
    arch_lock(number(LQst) & is_final ? settlement_is_final : 0);
}

std::unique_ptr<CardLogic> new_vat_settlement()
{
    return std::make_unique<VatSettlement>();
}

void cost_centre_rules(CardLogic&, Rules& r)
{
    r.starts_with(TBCR::CRti, 1);
}

void withholding_reason_rules(CardLogic&, Rules& r)
{
    using namespace TBQC;
    r.starts_with(QCGI, no).starts_with(QCim, rules::Dec(100)).starts_with(QCii, rules::Dec(95));
    r.enable({QCPI, QCPP}, QCGI, yes);
}

// The rate in lire follows the one in euro.
void currency_rules(CardLogic&, Rules& r)
{
    using namespace TBVA;
    // The rate is units for one euro, so lire for one unit are the lire per euro divided by it:
    // 1936.27 at a rate of 2 gives 968.1350. A rate of zero is passed over, as it cannot divide,
    // and the lire stay as they were. The result is written straight into the card's bytes, so the
    // field must then be shown.
    r.changed(VAEI, [](CardLogic& card) {
        const rules::Dec rate(card.value(VAEI));
        if (rate.sign() != 0) {
            constexpr int decimals = 4;
            rules::settings()
                .lire_per_euro.widened(decimals + 2)
                .over(rate, decimals)
                .store(card.value(VALI));
            card.show(VALI);
        }
        return 0;
    });
}

// Two characters name a group, more a part of it.
void customer_group_rules(CardLogic&, Rules& r)
{
    using namespace TBRG;
    using namespace TBRG::FM01;
    // For "0102" shows the description of "01"; a group's own code shows nothing. The check below
    // depends on this field being up to date for the new code.
    r.on({CGCD}, [](CardLogic& card) {
        const std::string code = card.text(CGCD);
        show_upper(card, code.size() > 2 ? code.substr(0, 2) : "", TBRG::CGDE, CGDG);
    });
    // The length decides the kind: "01" is stored as 1, "0102" as 2. A part is refused when no
    // description of its group was shown, while a group needs nothing above it.
    r.changed(CGCD, [](CardLogic& card) {
        const bool is_part = card.text(CGCD).size() > 2;
        card.set_number(CGti, is_part ? 2 : 1);
        return is_part && card.blank(CGDG) ? group_missing : 0;
    });
}

// A.I.1 stands below A.I, and that below A.
void balance_sheet_rules(CardLogic&, Rules& r)
{
    using namespace TBXE;
    using namespace TBXE::FM01;
    static constexpr Field upper_levels[] = {RCGX, RCVX, RCSX};
    r.starts_with(XEvo, yes).starts_with(XECA, no).enable({XEFO}, XECA, yes);
    r.on({XECD}, [](CardLogic& card) {
        const std::string code = card.text(XECD);
        std::size_t dot = 0;
        // Each round goes one dot further. "A.I.1.a" shows "A", "A.I" and "A.I.1"; "A.I" shows "A"
        // and empties the other two. Once no dot is left, npos is kept, because npos + 1 would
        // wrap to 0 and start the search over.
        for (const Field& level : upper_levels) {
            dot = dot == code.npos ? dot : code.find('.', dot + 1);
            show_upper(card, dot == code.npos ? "" : code.substr(0, dot), TBXE::XEDE, level);
        }
    });
    r.changed(XECD, [](CardLogic& card) -> std::int32_t {
        const std::string code = card.text(XECD);
        // A dot at the end would count a level that has no name.
        if (code.ends_with('.'))
            return ends_with_dot;
        const auto dots = std::ranges::count(code, '.');
        // "A" is level 1, "A.I" level 2 and "A.I.1" level 3. Each dot asks for one upper level,
        // from the top down, as far as the three fields that show them.
        card.set_number(XEli, 1 + dots);
        for (std::size_t i = 0; i < std::size(upper_levels); ++i)
            if (static_cast<std::ptrdiff_t>(i) < dots && card.blank(upper_levels[i]))
                return upper_level_missing;
        return 0;
    });
}

// ---- Sales and warehouse

void stock_reason_rules(CardLogic&, Rules& r)
{
    using namespace TBCM;
    // Types 6 to 8 turn CMBF on and the others turn it off, again at each change of type.
    r.changed(CMTP, [](CardLogic& card) {
        const auto type = card.number(CMTP);
        card.set_number(CMBF, type >= 6 && type <= 8 ? yes : no);
        return 0;
    });
}

// The accounts that stand for all customers and suppliers take no sales of their own.
bool is_summary_account(std::span<const std::byte> account)
{
    ignore(ZRTUpdate_Local_CoFix(zrt_udp.fixed_codes), "the last known ones serve");
    const auto fixed = std::span<const std::byte>(zrt_udp.fixed_codes);
    // Compares stored bytes, so the account must be passed as the whole field with its padding,
    // not as trimmed text.
    return std::ranges::any_of(std::initializer_list<Field> {TBXF::FXC1, TBXF::FXC2, TBXF::FXC3, TBXF::FXC4,
                                   TBXF::FXC5, TBXF::FXF1, TBXF::FXF2, TBXF::FXF3, TBXF::FXF4, TBXF::FXF5},
        [&](const Field& known) { return std::ranges::equal(known.in(fixed), account); });
}

// Two characters name a category, more a part of it, which begins with what the category has.
void category_rules(CardLogic&, Rules& r)
{
    using namespace TBCT;
    using namespace TBCT::FM01;
    r.starts_with(CTti, 1).starts_with(CTRP, 1).starts_with(CTLO, no).discount(CTRI);
    r.test(
        CTRP, [](CardLogic& card) { return card.number(CTRP) >= 0 && card.number(CTRP) <= 999; },
        outside_thousand);
    // No account at all is accepted. The kind is tested before the fixed accounts, since that last
    // test first brings the fixed codes up to date.
    r.changed(CTVP, [](CardLogic& card) {
        if (card.blank(CTVP))
            return 0;
        if (rules::account_kind(card.text(CTVP)) != rules::AccountKind::sub_account)
            return not_a_sub_account;
        return is_summary_account(card.value(CTVP)) ? is_fixed_account : 0;
    });
    r.on({CTCD}, [](CardLogic& card) {
        const std::string code = card.text(CTCD);
        show_upper(card, code.size() > 2 ? code.substr(0, 2) : "", TBCT::CTDE, CTDG);
    });
    r.changed(CTCD, [](CardLogic& card) -> std::int32_t {
        const std::string code = card.text(CTCD);
        card.set_number(CTti, code.size() > 2 ? 2 : 1);
        if (code.size() <= 2)
            return 0;
        // The category's whole record is needed here, not just its description, so it is read by
        // its key: two characters and four blanks.
        const auto category = record_with_key(id("TBCT"), key_bytes(code.substr(0, 2) + "    "));
        if (category.empty())
            return group_missing;
        // The category's values replace those on the card at each change of the code, also ones
        // typed before. They are copied as stored bytes, which takes the same fields in both
        // records, and each must be shown afterwards.
        for (const Field& field :
            std::initializer_list<Field> {TBCT::CTVP, TBCT::CTPC, TBCT::CTRI, TBCT::CTRP, TBCT::CTLO}) {
            std::ranges::copy(field.in(std::span(category)), card.value(field).begin());
            card.show(field);
        }
        return 0;
    });
}

// Chapter, heading, subheading and detail: two digits each, and each needs those before it.
void nomenclature_rules(CardLogic&, Rules& r)
{
    using namespace TBNC;
    using namespace TBNC::FM01;
    static constexpr Field upper_levels[] = {NCCX, NCVX, NCSX};
    r.on({NCCD}, [](CardLogic& card) {
        const std::string code = card.text(NCCD);
        // The lengths are 2, 4 and 6. "01022110" shows "01", "0102" and "010221", while "0102"
        // shows only "01", since a code does not stand below itself.
        for (std::size_t i = 0; i < std::size(upper_levels); ++i) {
            const std::size_t length = 2 * (i + 1);
            show_upper(card, code.size() > length ? code.substr(0, length) : "", TBNC::NCDE, upper_levels[i]);
        }
    });
    r.changed(NCCD, [](CardLogic& card) -> std::int32_t {
        // Two digits make a level and an odd one counts as begun: 2 digits give 1, 3 or 4 give 2,
        // and 8 give 4.
        const std::size_t level = (card.text(NCCD).size() + 1) / 2;
        card.set_number(NCli, static_cast<std::int64_t>(level));
        // Level 3 needs the first two upper entries and level 1 none. They are known by the
        // descriptions that the rule above has shown.
        for (std::size_t i = 0; i < std::size(upper_levels); ++i)
            if (i + 1 < level && card.blank(upper_levels[i]))
                return upper_level_missing;
        return 0;
    });
}

// A warehouse brings its own stock figures: it is made with the company, not as a line of a table.
void warehouse_rules(CardLogic&, Rules& r)
{
    // The refusal has no condition: no saving that reaches this rule goes through.
    r.starts_with(TBMA::MAFI, yes).saving([](CardLogic&) { return not_created_here; });
}

// A digit would read as a percentage where the code is used.
void discount_rules(CardLogic&, Rules& r)
{
    using namespace TBSC;
    // The blank test must come first, as an empty text has no first character to look at.
    r.test(
        SCCD, [](CardLogic& card) { return card.blank(SCCD) || !is_digit(card.text(SCCD)[0]); },
        begins_with_digit);
    r.discount(SCSC);
}

void commission_rules(CardLogic&, Rules& r)
{
    using namespace TBCP;
    for (const FieldId field : {PVS1, PVS2, PVS3, PVS4, PVS5, PVS6, PVS7, PVS8, PVS9, PVS0})
        r.commission(field);
}

class DocumentType : public CardLogic {
    void rules(Rules& r) override;
    void to_form(bool copy) override;
    void to_card() override;
};

void DocumentType::rules(Rules& r)
{
    using namespace TBTD;
    using namespace TBTD::FM01;
    // This override stands in place of the base class's rules, so they are added by calling them.
    CardLogic::rules(r);
    r.starts_with(TDTI, 1).starts_with(TDNC, 1);
    r.test(
        TDNC, [this](CardLogic&) { return number(TDNC) >= 1 && number(TDNC) <= 99; }, outside_hundred);
    // A blank reason is accepted. Otherwise it must exist and have type 4 or 5, both among the
    // types for which accounting_reason_rules turns CAGI on.
    r.changed(TDCC, [this](CardLogic&) -> std::int32_t {
        if (blank(TDCC))
            return 0;
        const auto reason = record_with_key(id("TBCC"), value(TDCC));
        if (reason.empty())
            return not_in_table;
        const int kind = stored_number(TBCC::CATI, reason);
        return kind == 4 || kind == 5 ? 0 : wants_document_reason;
    });
}

// The layout's four characters are a number in the record.
void DocumentType::to_form(bool)
{
    // Zero stands for no layout and is shown as an empty field; to_card turns a blank field back
    // into zero.
    const auto layout = load_little<Code>(TBTD::TDla.in(card->bytes()).data());
    set_text(TBTD::FM01::TDST, layout ? code_text(layout) : std::string());
}

void DocumentType::to_card()
{
    const auto typed = value(TBTD::FM01::TDST);
    const bool none = blank(TBTD::FM01::TDST);
    // The first character typed becomes the highest byte: "ABCD" is read as 0x41424344 and stored
    // with its low byte first, the order in which to_form loads it. Without the test for blank,
    // four spaces would be stored as the code 0x20202020 and not as no layout.
    store_little<Code>(TBTD::TDla.in(card->bytes()).data(), none ? 0 : load_big<Code>(typed.data()));
}

std::unique_ptr<CardLogic> new_document_type()
{
    return std::make_unique<DocumentType>();
}

// Each row gives a table either a maker for a card class of its own or a function that adds rules,
// and leaves the other null. Rules written above take effect only through a row here. The rows are
// kept in the order of their codes.
constexpr ArchiveMaker makers[] = {
    {id("TBAI"), nullptr, vat_rate_rules},
    {id("TBCC"), nullptr, accounting_reason_rules},
    {id("TBCM"), nullptr, stock_reason_rules},
    {id("TBCP"), nullptr, commission_rules},
    {id("TBCR"), nullptr, cost_centre_rules},
    {id("TBCT"), nullptr, category_rules},
    {id("TBLQ"), new_vat_settlement, nullptr},
    {id("TBMA"), nullptr, warehouse_rules},
    {id("TBNC"), nullptr, nomenclature_rules},
    {id("TBPG"), new_payment_terms, nullptr},
    {id("TBPU"), new_user, nullptr},
    {id("TBQC"), nullptr, withholding_reason_rules},
    {id("TBRG"), nullptr, customer_group_rules},
    {id("TBRV"), nullptr, vat_register_rules},
    {id("TBSC"), nullptr, discount_rules},
    {id("TBTD"), new_document_type, nullptr},
    {id("TBUT"), new_company, nullptr},
    {id("TBVA"), nullptr, currency_rules},
    {id("TBXE"), nullptr, balance_sheet_rules},
};

}

Area tables_area()
{
    // The rows have static storage, so they outlast this call and the area may go on referring to
    // them.
    return {.archives = makers};
}

}
