// Which cards others refer to. A card that is deleted while they do stays, marked, until nobody needs it.
#pragma once

#include "database/calls.h"

namespace database {

bool is_deleted(CompanyFile& file, const StoredCard& card);  // and still there, marked

// The card, and the marked ones that alone refer to it or to each other: they can only go together. Nothing
// while any other record needs one of them.
std::optional<std::vector<StoredCard>> cards_that_go_with(Engine& engine, const StoredCard& card);

// Whether a record of these archives names it, in any company that sees it.
bool is_named_in(Engine& engine, const StoredCard& card, std::span<const Code> archives);
// The companies that see the same records of this archive; the one that it was asked for comes first.
std::vector<std::int32_t> companies_that_see(Engine& engine, const OwnedArchive& owned);

// A marked card may have become free: the engine looks at it again in an idle moment.
void release_if_marked(Engine& engine, const StoredCard& card);
// The same for the cards that a record named and names no more. `now` is empty when it is gone.
void release_references(Call& call, ConstBytes old, ConstBytes now);
void release_unnamed(Engine& engine);  // some of them, in that idle moment

}
