#include "norvo/cards/card.h"

#include "database/archive.h"

#include <algorithm>

namespace norvo {

Rules& Rules::test(FieldId field, std::function<bool(CardLogic&)> good, std::int32_t refusal)
{
    rules.push_back({{field}, false, false,
        [good = std::move(good), refusal](CardLogic& card) { return good(card) ? 0 : refusal; }});
    return *this;
}

Rules& Rules::unique(FieldId field, std::int32_t refusal)
{
    rules.push_back({{field}, false, false, [field, refusal](CardLogic& card) -> std::int32_t {
                         if (card.blank(field))
                             return 0;
                         const std::int32_t holder = ZRTKey2RecID(card.archive->code, 1, card.value(field));
                         return holder > 0 && holder != card.card->id() ? refusal : 0;
                     }});
    return *this;
}

Rules& Rules::required(FieldId field, std::int32_t refusal)
{
    rules.push_back({{}, false, true, [field, refusal](CardLogic& card) {
                         if (!card.card->is_new() || !card.blank(field))
                             return 0;
                         card.wrong_field = field;
                         return refusal;
                     }});
    return *this;
}

Rules& Rules::enable(std::vector<FieldId> fields, FieldId by, int value)
{
    return on({by}, [fields = std::move(fields), by, value](CardLogic& card) {
        card.allow(fields, card.number(by) == value);
    });
}

Rules& Rules::protect(std::vector<FieldId> fields, FieldId by, int value)
{
    return on({by}, [fields = std::move(fields), by, value](CardLogic& card) {
        card.allow(fields, card.number(by) != value);
    });
}

Rules& Rules::copy_if_blank(FieldId to, FieldId from)
{
    return changed(from, [to, from](CardLogic& card) {
        if (card.blank(to))
            card.set_text(to, card.text(from));
        return 0;
    });
}

Rules& Rules::lookup(FieldId field, Code archive, std::vector<Taken> taken, std::int32_t refusal)
{
    return changed(field, [field, archive, taken = std::move(taken), refusal](CardLogic& card) {
        if (card.blank(field))
            return 0;
        const database::Archive* known = database::find_archive(archive);
        std::vector<std::byte> record(known ? known->length : 0);
        if (!known || !ZRTGetRecordFromKey(archive, 1, card.value(field), record).ok())
            return refusal;
        for (const Taken& part : taken) {
            if (part.if_blank && !card.blank(part.to))
                continue;
            std::ranges::copy(
                part.from.in(std::span<const std::byte>(record)).first(card.value(part.to).size()),
                card.value(part.to).begin());
            card.show(part.to);
        }
        return 0;
    });
}

Rules& Rules::calculate(FieldId field, std::vector<FieldId> from, std::function<void(CardLogic&)> value)
{
    return on(std::move(from), [field, value = std::move(value)](CardLogic& card) {
        value(card);
        card.show(field);
    });
}

Rules& Rules::on(std::vector<FieldId> fields, std::function<void(CardLogic&)> then)
{
    rules.push_back({std::move(fields), true, false, [then = std::move(then)](CardLogic& card) {
                         then(card);
                         return 0;
                     }});
    return *this;
}

Rules& Rules::changed(FieldId field, std::function<std::int32_t(CardLogic&)> then)
{
    rules.push_back({{field}, false, false, std::move(then)});
    return *this;
}

std::int32_t Rules::run(CardLogic& card, Moment moment, Code field) const
{
    const auto is_due = [moment, field](const Rule& rule) {
        switch (moment) {
        case Moment::shown:
            return rule.when_shown;
        case Moment::saving:
            return rule.when_saving;
        default:
            return std::ranges::find(rule.fields, field, &FieldId::code) != rule.fields.end();
        }
    };
    for (const Rule& rule : rules)
        if (is_due(rule))
            if (const std::int32_t refusal = rule.action(card))
                return refusal;
    return 0;
}

}
