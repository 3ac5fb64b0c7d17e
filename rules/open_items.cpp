/*
 * Finds the instalments that a balance still leaves open, averages the days customers take to pay,
 * sorts amounts by age and compares document numbers. Instalments are tested in the currency of
 * the books, but the results carry both halves. PaymentDays gathers its totals document by
 * document, and average() divides them at the end.
 */
#include "rules/open_items.h"

#include <string>

namespace rules {

std::vector<UnpaidInstalment> unpaid_instalments(
    std::span<const Instalment> schedule, const LireEuro& total, const LireEuro& balance)
{
    // Opposite signs mean that more was paid than the total. A balance of 0 isn't overpaid, and
    // the loop then finds nothing open.
    const bool is_overpaid = in_account_currency(total).sign() * in_account_currency(balance).sign() < 0;
    if (is_overpaid && !schedule.empty())
        return {{1, schedule.front(), balance}};
    const Dec open = in_account_currency(balance).absolute();
    std::vector<UnpaidInstalment> unpaid;
    LireEuro later = total;
    int number = 0;
    for (const Instalment& instalment : schedule) {
        ++number;
        later = sum(later, -instalment.amount);
        // `later` is what falls due after this instalment. For 300 in three parts and a balance of
        // 150 it is 200, 100 and 0: the first is paid, the second still has 150 - 100 = 50 due,
        // the third all of its 100.
        if (in_account_currency(later).absolute().compare(open) < 0)
            unpaid.push_back({number, instalment, unpaid.empty() ? sum(balance, -later) : instalment.amount});
    }
    return unpaid;
}

static Dec share(const Dec& weighted_days, const Dec& amount)
{
    const int decimals = settings().account_decimals();
    return weighted_days.over(amount.widened(decimals + 2), decimals);
}

static std::optional<Dec> unless_negative(const Dec& days)
{
    return days.sign() < 0 ? std::nullopt : std::optional(days);
}

std::optional<Dec> PaymentDays::add_document(const Dec& due, std::span<const Payment> payments)
{
    Dec all;
    for (const Payment& payment : payments)
        all = all + payment.amount;
    // Leaves before the totals are touched, so an open document doesn't count in the average.
    if (all.sign() == 0 || due.sign() == 0 || all.absolute().compare(due.absolute()) < 0)
        return std::nullopt;
    // With 100 due, 40 paid after 10 days and 60 after 20 give 4 + 12 = 16 days. A result below 0
    // is answered as none, but stays in the totals.
    Dec own;
    for (const Payment& payment : payments) {
        const Dec weighted = payment.amount.times(payment.days, settings().account_decimals());
        weighted_days = weighted_days + weighted;
        own = own + share(weighted, due);
    }
    paid = paid + all;
    return unless_negative(own);
}

std::optional<Dec> PaymentDays::average() const
{
    return paid.sign() == 0 ? std::nullopt : unless_negative(share(weighted_days, paid));
}

}

void add369o(const rules::LireEuro& amount, rules::AmountsByAge& amounts, int days)
{
    constexpr int month = 30;
    // Day 30 is in the first place, 31 in the second, 91 in the last; 0 and negative days go to
    // the first.
    rules::LireEuro& place = amounts[static_cast<std::size_t>(std::clamp((days - 1) / month, 0, 3))];
    place = rules::sum(place, amount);
}

static std::string in_small_letters(std::string_view text)
{
    std::string small(text);
    for (char& c : small)
        if (c >= 'A' && c <= 'Z')
            c = static_cast<char>(c - 'A' + 'a');
    return small;
}

static std::string_view leading_digits(std::string_view text)
{
    return text.substr(0, text.find_first_not_of("0123456789"));
}

int numdoc_cmp(std::string_view first, std::string_view second)
{
    const std::string_view one = leading_digits(first);
    const std::string_view other = leading_digits(second);
    if (one.empty() || other.empty())
        return in_small_letters(first).compare(in_small_letters(second));
    // Zeros in front make the digits equally long, so that text order is number order however many
    // there are: 9 against 10a is 09 against 10a.
    const auto filled
        = [width = std::max(one.size(), other.size())](std::string_view number, std::size_t digits) {
              return std::string(width - digits, '0') + in_small_letters(number);
          };
    const int order = filled(first, one.size()).compare(filled(second, other.size()));
    // 7 and 007 are equal once filled, so the one with fewer digits comes first.
    return order != 0 ? order : static_cast<int>(one.size()) - static_cast<int>(other.size());
}
