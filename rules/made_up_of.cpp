#include "rules/made_up_of.h"

#include <span>

namespace rules {

static bool make_up(const Dec& sum, std::span<const Dec> amounts, std::vector<Dec>::iterator taken)
{
    if (sum.sign() <= 0 || amounts.empty())
        return sum.sign() == 0;
    for (const Dec& amount : {amounts.front(), Dec()}) {
        *taken = amount;
        if (make_up(sum - amount, amounts.subspan(1), taken + 1))
            return true;
    }
    return false;
}

std::vector<Dec> made_up_of(const std::vector<Dec>& amounts, std::size_t likely, const Dec& sum)
{
    constexpr std::size_t most_tried = 15;  // each one more doubles the work
    std::vector<Dec> taken(amounts.size());
    if (amounts.size() <= most_tried)
        for (const std::size_t count : {likely, amounts.size()})
            if (make_up(sum, std::span(amounts).first(count), taken.begin()))
                return taken;
    Dec left = sum;
    for (std::size_t place = 0; place < amounts.size(); ++place) {
        const bool is_whole = amounts[place].compare(left) < 0;
        taken[place] = left.sign() <= 0 ? Dec() : is_whole ? amounts[place] : left;
        left = left - taken[place];
    }
    return taken;
}

}
