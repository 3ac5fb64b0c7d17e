// The commands that make a label printer print one article's labels: of a fixed layout, or of a firm's
// template. All texts here are in the program's one-byte characters, as the printers take them.
//
// A template is copied as it stands, but for:
//
//   ; a comment, up to the next CR        !!  one '!'
//   !<MGDE>  a field of the article, of the movement (MV..) or, in EZPL, of the order (OR..)
//   !<_CON>  in EZPL, the quantity that was evaded
//   !/010<MGDE>  ten letters wide         !%003<MGDE>  in EZPL, from the third letter on
//   !*<MGPV>, !-<MGPV>  with no display option but the separators; with none at all
#pragma once

#include "norvo/warehouse/labels/label.h"

namespace norvo {

enum class LabelLanguage { ezpl, epl2 };

inline constexpr std::size_t longest_label_text = 512;

// The printer makes the copies.
std::string fixed_label(LabelLanguage language, const LabelSettings& settings, const LabelJob& job);
// One copy; nothing when it would be too long. An unknown field gives nothing.
std::optional<std::string> label_from_template(
    LabelLanguage language, std::string_view source, const LabelJob& job);

}
