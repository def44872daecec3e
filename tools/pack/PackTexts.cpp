// Texts inside of bundles: TextAsset "deps" {"one line", "another"}
#include "Packer.h"
#include "core/StringUtils.h"

// Registers the word TextAsset, whose maker joins the entries of its table with line breaks into
// the bytes of one text, so {"one line", "another"} becomes a text of two lines.
static const pack::RegisterMaker text{{"TextAsset", "text", [](const engine::Value& body, pack::Packer&) {
                                         std::vector<std::string> lines;
                                         for (int i = 0; i < body.Count(); ++i) lines.push_back(body[i].ToText());
                                         std::string text = StringUtils::Join(lines, "\n");
                                         return engine::Bytes(text.begin(), text.end());
                                       }}};
