/*
 * Finds the article that a code in a list means, though it is written otherwise than on the card.
 * CalledArticles::find goes by the line's own code if it has one, else by the search without a
 * code, then by the supplier's codes, and last by taking his code for ours. Supplier codes and
 * codes with blanks are looked up in two maps, which all() fills in one pass over the articles and
 * keeps in `names`. These may be older than the archive, so whoever answers with a card reads it
 * again by its code.
 */
#include "norvo/upkeep/called_articles.h"
#include "norvo/exchange/plain_text.h"

#include "common/spreadsheets.h"
#include "database/without_stock.h"
#include "kt4/base/text.h"
#include "norvo/cards/rewritten_cells.h"
#include "norvo/exchange/cards/known_cards.h"
#include "norvo/trade/article_lookup.h"
#include "rules/article_code.h"
#include "rules/stock.h"

#include <algorithm>
#include <limits>
#include <ranges>

namespace norvo {

// As the newest record allowed it leaves out none.
static constexpr std::int32_t newest = std::numeric_limits<std::int32_t>::max();

std::string without_hyphens(std::string_view code)
{
    const std::string ean13 = ean13_in(code);
    // An ISBN printed with its hyphens has 17 characters and 13 without them. What is too long for
    // the field is shortened in any case, a shorter code only if an article has the bare EAN-13.
    const bool is_meant
        = !ean13.empty() && (code.size() > DBMG::MGCD.length || has_card_with_code(DBMG::code, ean13));
    return is_meant ? ean13 : std::string(code);
}

// Web pages and spreadsheets have blanks in an article's code that nobody types, or two for one. What stands
// so in the archive is meant as it is.
std::string with_typed_blanks(std::string code)
{
    constexpr char firm_blank = '\xCA';
    const auto is_there
        = [](const std::string& one) { return has_card_with_code(DBMG::code, to_capitals(one)); };
    if (code.find_first_of({' ', '-', firm_blank}) == code.npos || is_there(code))
        return code;
    code = without_hyphens(code);
    // This has to come before doubles are joined, which looks at plain blanks only: a firm blank
    // beside a plain one would stay as two.
    std::ranges::replace(code, firm_blank, ' ');
    std::string single = code;
    // "AB  12" becomes "AB 12", however many blanks stand in a row.
    const auto more
        = std::ranges::unique(single, [](char one, char next) { return one == ' ' && next == ' '; });
    single.erase(more.begin(), more.end());
    // The joined form is taken only if an article has it and none has the other. A new code keeps
    // its double blanks.
    return !is_there(code) && is_there(single) ? single : code;
}

static std::string without_blanks(std::string code)
{
    std::erase(code, ' ');
    return code;
}

// As it is looked for: lists have blanks of their own in it, or none.
static std::string sought(std::string_view his)
{
    // The keys of by_suppliers are made here and so are the codes asked for, so "ab 12" and "AB12"
    // meet. A change has to serve both.
    std::string code(his);
    std::erase_if(code, [](char sign) { return kt2isspace(sign) != 0; });
    return to_capitals(code);
}

const CalledArticles::Names& CalledArticles::all()
{
    if (names && names->are_all)
        return *names;
    // The old maps are gone from here on. After a scan that failed, each call builds new ones, so
    // no reference into them may be kept across another call of all().
    names.emplace();
    auto articles = scan(DBMG::by_code(), database::without_stock);
    for (const auto& article : articles) {
        if (article[any_card::deleted])
            continue;
        const std::string code = article[DBMG::MGCD];
        // Codes without blanks stay out of this map, since the archive's own key finds them.
        if (code.find(' ') != code.npos)
            names->by_spaced.emplace(without_blanks(code), Coded {code, article.id});
        // An article goes in once for each supplier who has a code of his own on it, and is_usual
        // marks the one in use.
        for (std::size_t place = 0; place < DBMG::supplier.size(); ++place)
            if (const auto his = article[DBMG::supplier[place]]; !his.blank(DBMG::Supplier::own_code))
                names->by_suppliers.emplace(sought(his.characters(DBMG::Supplier::own_code)),
                    Holder {his[DBMG::Supplier::own_code], his[DBMG::Supplier::party], code, article.id,
                        place == rules::supplier_in_use(article)});
    }
    names->are_all = articles.result().ok();
    return *names;
}

// ---- By our codes

// As new articles they would look the same. It isn't sure where the line calls it otherwise.
CalledArticle CalledArticles::find_but_for_blanks(RecordView<DBMG::Stored> line, std::int32_t last)
{
    const std::string code = utf8_to_capitals(line[DBMG::MGCD]), closed = without_blanks(code);
    const auto [first, end] = all().by_spaced.equal_range(closed);
    std::vector<std::string> alike;
    for (const auto& [left, one] : std::ranges::subrange(first, end))
        if (one.id <= last)
            alike.push_back(one.code);
    // A line with "A B12" finds "AB 12" through the map, but "AB12" only by this look at the
    // archive.
    if (closed != code)
        if (const auto article = find_record(DBMG::by_code(closed));
            article && !article[any_card::deleted] && article.id <= last)
            alike.push_back(closed);
    // Two articles that differ only in their blanks leave it open which is meant, so neither is
    // answered.
    if (alike.size() != 1)
        return {};
    const auto article = find_record(DBMG::by_code(alike.front()));
    if (!article)
        return {};  // or somebody has renamed it since
    // A line without a description has nothing that speaks against the article.
    const bool is_called_so = line.blank(DBMG::description)
        || folded(line.characters(DBMG::description)) == folded(article.characters(DBMG::description));
    return {{alike.front(), article[DBMG::description], is_called_so}, refusal::perhaps_other_blanks};
}

std::string CalledArticles::our_code(RecordView<DBMG::Stored> line)
{
    // Tried from the surest on: the code with its blanks put right, then with zeros before it,
    // then whatever differs in blanks alone.
    const std::string code = to_capitals(with_typed_blanks(std::string(line.characters(DBMG::MGCD))));
    if (code.empty() || has_card_with_code(DBMG::code, code))
        return to_utf8(code);
    const std::string whole = code_with_zeros(DBMG::code, code);
    return whole.empty() ? find_but_for_blanks(line, newest).code : whole;
}

// ---- By their suppliers'

std::string CalledArticles::with_zeros(
    const std::string& his, const std::function<bool(const Holder&)>& may_be)
{
    // A code with zeros counts only if one of its holders passes may_be, so that another
    // supplier's article doesn't decide how many zeros are missing.
    const std::string whole
        = code_with_zeros(his, DBMG::Supplier::own_code.length, [&](const std::string& one) {
              const auto [first, last] = all().by_suppliers.equal_range(one);
              return std::any_of(first, last, [&](const auto& holder) { return may_be(holder.second); });
          });
    return whole.empty() ? his : whole;
}

std::vector<CalledArticles::Holder> CalledArticles::holders_of(std::string_view his)
{
    const std::string code = sought(his);
    std::vector<Holder> found;
    const auto& by_suppliers = all().by_suppliers;
    const auto add = [&](const std::string& whole) {
        const auto [first, last] = by_suppliers.equal_range(whole);
        std::ranges::copy(std::ranges::subrange(first, last) | std::views::values, std::back_inserter(found));
    };
    add(code);
    // Zeros are tried only when nobody has the code as it stands. All lengths are gathered, so 12
    // may bring both 0012 and 00012, and the caller sees that it isn't clear.
    if (found.empty() && has_only_digits(code))
        std::ranges::for_each(behind_zeros(code, DBMG::Supplier::own_code.length), add);
    return found;
}

std::vector<std::string> CalledArticles::suppliers_with(std::string_view his)
{
    std::vector<std::string> suppliers;
    // A supplier who has the code on two articles is named twice.
    for (const Holder& holder : holders_of(his))
        suppliers.push_back(holder.supplier);
    return suppliers;
}

std::string CalledArticles::code_by_suppliers(std::string_view his)
{
    const std::vector<Holder> called = holders_of(his);
    // Several suppliers may share the code as long as they have it on the same article.
    const bool is_one = !called.empty()
        && std::ranges::all_of(called, [&](const Holder& one) { return one.article == called[0].article; });
    return is_one ? called[0].article : "";
}

std::string CalledArticles::code_of(std::string_view named)
{
    Filed<DBMG::Stored> ours;
    const std::string code = to_utf8(to_capitals(trim(named)));
    // Our own codes go first: a supplier's code that is also one of ours means our article.
    const std::string called = find_sold_article(code, ours).ok() ? std::string() : code_by_suppliers(named);
    return called.empty() ? std::string(named) : called;
}

static bool is_other_size(RecordView<DBMG::Stored> line, RecordView<DBMG::Stored> article)
{
    // The two barcodes aren't compared: that both sides have one is enough to keep them apart.
    return !line.blank(DBMG::barcode) && !article.blank(DBMG::barcode);
}

static KnownCard called_as_here(RecordView<DBMG::Stored> article)
{
    return {article[DBMG::MGCD], article[DBMG::description], true, {DBMG::description}};
}

KnownCard CalledArticles::find_by_supplier(
    RecordRef<DBMG::Stored> line, const std::string& supplier, std::int32_t last)
{
    auto listed = line[DBMG::supplier.front()];
    if (listed.blank(DBMG::Supplier::own_code))
        return {};
    const auto may_be = [&](const Holder& holder) {
        const bool is_his = holder.supplier.empty() || holder.supplier == supplier;
        // Without a known supplier only the usual one of each article counts. With one, so do
        // holders that name no supplier.
        return holder.id <= last && (supplier.empty() ? holder.is_usual : is_his);
    };
    // Keyed by article, so one that has the code in two places counts once, while two articles end
    // the search.
    std::map<std::string, std::string> called;  // the articles, and his code as it stands there
    const std::string whole = with_zeros(sought(listed.characters(DBMG::Supplier::own_code)), may_be);
    const auto [begin, end] = all().by_suppliers.equal_range(whole);
    for (const auto& [own, holder] : std::ranges::subrange(begin, end))
        if (may_be(holder))
            called.emplace(holder.article, holder.his);
    if (called.size() != 1)
        return {};
    const auto& [code, his_code] = *called.begin();
    const auto article = find_record(DBMG::by_code(code));
    if (!article || is_other_size(line, article))
        return {};
    // The line is changed only now that the article is sure. Before this it keeps what the list
    // had.
    listed.set(DBMG::Supplier::own_code, his_code);
    return called_as_here(article);
}

// His codes may be ours. An EAN-13 is the same everywhere.
KnownCard CalledArticles::find_called_as_here(RecordView<DBMG::Stored> line, const ArticleList& list)
{
    const std::string his = line[DBMG::supplier.front()][DBMG::Supplier::own_code];
    if (!list.sender->has_our_codes && !is_ean13(his))
        return {};
    Record<DBMG::Stored> called;
    called.set(DBMG::MGCD, his);
    const auto article = find_record(DBMG::by_code(our_code(called)));
    // our_code sets no limit of age, so articles newer than the list are left out here.
    const bool is_there = article && article.id <= list.last && !is_other_size(line, article);
    return is_there ? called_as_here(article) : KnownCard();
}

// ---- By whatever a line has

CalledArticle CalledArticles::find(RecordRef<DBMG::Stored> line, const ArticleList& list)
{
    if (!line.blank(DBMG::MGCD)) {
        KnownCard known = find_with_zeros(*getnamedarchinfo(DBMG::code), line.bytes(), list.last);
        // Blanks are tried only if zeros have found nothing, the list hasn't kept our blanks and
        // no card has the whole code. Otherwise an empty answer means the whole code or a new
        // article.
        if (!known.code.empty() || list.has_left_from_here
            || has_card_with_code(DBMG::code, to_capitals(line.characters(DBMG::MGCD))))
            return {std::move(known), refusal::perhaps_lost_zeros};
        return find_but_for_blanks(line, list.last);
    }
    KnownCard known = find_article_without_code(line, list.last);
    if (known.code.empty() && list.sender) {
        // A supplier named in the line itself goes before the sender of the list.
        const std::string named = utf8_to_capitals(line[DBMG::supplier.front()][DBMG::Supplier::party]);
        known = find_by_supplier(line, named.empty() ? list.sender->code : named, list.last);
    }
    if (known.code.empty() && list.sender)
        known = find_called_as_here(line, list);
    return {std::move(known)};
}

}
