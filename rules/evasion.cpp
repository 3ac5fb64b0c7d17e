/*
 * Keeps the evasion state of orders, and finds where the rows of a changed order have gone.
 * mark_evasion sets the flags of the rows first, derives the head's from them, and has
 * get_stato_ord turn those into one state. follow_rows settles the unchanged beginning, then pairs
 * the longest common sequence, and last the rows that have swapped places.
 */
#include "rules/evasion.h"

#include "common/stock.h"

#include <algorithm>
#include <numeric>

using namespace rules;

template <class Orders> int get_stato_ord(RecordView<typename Orders::Head> head)
{
    // The order of the tests decides: an unconfirmed order stays so whatever its other flags say.
    if (!head[Orders::confirmed])
        return lors::to_confirm;
    if (head[Orders::fully_evaded])
        return lors::evaded;
    return head[Orders::partly_evaded] ? lors::partly_evaded : lors::confirmed;
}

template int get_stato_ord<CustomerOrders>(RecordView<DBOR::Stored>);
template int get_stato_ord<PurchaseOrders>(RecordView<DBAQ::Stored>);

namespace rules {

static constexpr auto purchase_mark = static_cast<std::int32_t>(DBRM::of_purchase_order.mask);

OrderReference OrderReference::stored(std::int32_t reference)
{
    return {reference & ~purchase_mark, (reference & purchase_mark) != 0};
}

std::int32_t OrderReference::to_store() const
{
    // Order 0 is stored without the mark, so a reference to no order stays 0.
    return order != 0 && purchase ? order | purchase_mark : order;
}

template <class Orders>
void mark_evasion(
    RecordRef<typename Orders::Head> head, std::span<const RecordRef<typename Orders::Row>> rows)
{
    std::vector<RecordRef<typename Orders::Row>> followers;
    bool all_done = true;
    bool any_evaded = false;
    for (auto row : rows) {
        row.set(Orders::row_counts);
        // Descriptions and rows with nothing ordered have no progress of their own; they follow
        // the outcome of the others.
        if (is_description(row.characters(Orders::article)) || row[Orders::ordered].sign() == 0) {
            followers.push_back(row);
            continue;
        }
        const bool fully = open_in_row<Orders>(row).sign() == 0;
        const bool partly = !fully && row[Orders::evaded].sign() != 0;
        row.set(Orders::row_fully_evaded, fully).set(Orders::row_partly_evaded, partly);
        // A closed row doesn't hold the order open, though it isn't marked as evaded itself.
        all_done = all_done && (fully || row[Orders::row_closed]);
        any_evaded = any_evaded || fully || partly;
    }
    // Without this an order of nothing but followers would count as fully evaded, since all_done
    // starts as true.
    all_done = all_done && followers.size() < rows.size();
    for (auto row : followers)
        row.set(Orders::row_fully_evaded, all_done).set(Orders::row_partly_evaded, false);
    head.set(Orders::fully_evaded, all_done).set(Orders::partly_evaded, !all_done && any_evaded);
    // Comes last, because the state is read from the flags just set.
    head.set(Orders::state, get_stato_ord<Orders>(head));
}

template void mark_evasion<CustomerOrders>(RecordRef<DBOR::Stored>, std::span<const RecordRef<DBRO::Stored>>);
template void mark_evasion<PurchaseOrders>(RecordRef<DBAQ::Stored>, std::span<const RecordRef<DBRA::Stored>>);

// Rows that have changed places with others.
static void pair_the_rest(
    std::span<const RowTraits> before, std::span<const RowTraits> after, std::vector<int>& places)
{
    std::vector<bool> taken(after.size());
    for (const int place : places)
        if (place >= 0)
            taken[place] = true;
    // When A, B has become B, A, the sequence can hold one of them; the other finds its free row
    // here.
    for (std::size_t i = 0; i < before.size(); ++i)
        for (std::size_t j = 0; places[i] < 0 && j < after.size(); ++j)
            if (!taken[j] && before[i].article == after[j].article) {
                places[i] = static_cast<int>(j);
                taken[j] = true;
            }
}

// The longest sequence of articles that both have; of several, the one in which most quantities agree.
static void pair_in_sequence(
    std::span<const RowTraits> before, std::span<const RowTraits> after, int first, std::span<int> places)
{
    // With three rows before, agreements give at most 6 and a pair gives 7, so one more pair
    // outweighs them.
    const auto of_a_pair = static_cast<std::uint32_t>(2 * before.size() + 1);  // more than all agreements
    // What the best pairing is worth from each two places on.
    std::vector best(before.size() + 1, std::vector<std::uint32_t>(after.size() + 1));
    const auto when_paired = [&](std::size_t i, std::size_t j) -> std::uint32_t {
        if (before[i].article != after[j].article)
            return 0;
        return best[i + 1][j + 1] + of_a_pair + (before[i].ordered == after[j].ordered)
            + (before[i].evaded == after[j].evaded);
    };
    // Runs backwards because each cell needs those after it. The extra last row and column stay 0:
    // nothing is left to pair.
    for (std::size_t i = before.size(); i-- > 0;)
        for (std::size_t j = after.size(); j-- > 0;)
            best[i][j] = std::max({when_paired(i, j), best[i + 1][j], best[i][j + 1]});
    // Walks the table from the start and repeats the choices that gave the best value; 0 means no
    // more pairs, and also stops at the edges.
    for (std::size_t i = 0, j = 0; best[i][j] != 0;) {
        if (when_paired(i, j) == best[i][j])
            places[i++] = first + static_cast<int>(j++);
        else if (best[i + 1][j] > best[i][j + 1])
            ++i;
        else
            ++j;
    }
}

std::vector<int> follow_rows(std::span<const RowTraits> before, std::span<const RowTraits> after)
{
    const bool all_stay = std::ranges::equal(before, after, {}, &RowTraits::article, &RowTraits::article);
    // Unless all articles stay in order, only rows equal as a whole are settled here. If A 5, A 7,
    // B becomes A 7, B, comparing articles alone would tie A 5 to A 7; the sequence finds -1, 0,
    // 1.
    const auto same
        = all_stay ? std::ssize(before) : std::ranges::mismatch(before, after).in1 - before.begin();
    // A row that finds no partner keeps -1.
    std::vector<int> places(before.size(), -1);
    std::iota(places.begin(), places.begin() + same, 0);
    pair_in_sequence(
        before.subspan(same), after.subspan(same), static_cast<int>(same), std::span(places).subspan(same));
    pair_the_rest(before, after, places);
    return places;
}

}
