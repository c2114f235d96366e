#include "game/account/page_text.h"

#include "engine/base/utf8.h"

#include <algorithm>
#include <cctype>
#include <charconv>

static constexpr size_t LONGEST_ENTITY = 10;

// The character that "&amp;" or "&#38;" stands for; anything unknown stays as it is written.
static void appendEntity(std::string& text, std::string_view name) {
    static constexpr std::pair<std::string_view, std::string_view> NAMED[] = {
        {"amp", "&"},   {"lt", "<"},    {"gt", ">"},    {"quot", "\""},  {"apos", "'"},   {"nbsp", " "},
        {"ldquo", "“"}, {"rdquo", "”"}, {"mdash", "—"}, {"hellip", "…"}, {"middot", "·"}, {"copy", "©"}};
    for (auto& [known, character] : NAMED)
        if (name == known) {
            text += character;
            return;
        }
    if (name.starts_with('#')) {
        const bool hex = name.size() > 1 && (name[1] == 'x' || name[1] == 'X');
        const std::string_view digits = name.substr(hex ? 2 : 1);
        uint32_t code = 0;
        std::from_chars(digits.data(), digits.data() + digits.size(), code, hex ? 16 : 10);
        if (code >= ' ' && code <= 0x10ffff && (code < 0xd800 || code > 0xdfff))
            return appendCharacter(text, code);
    }
    text.append("&").append(name).append(";");
}

// "h1" of "<h1 class='big'>", "/p" of "</P>".
static std::string tagName(std::string_view tag) {
    std::string name;
    for (char c : tag) {
        if (c != '/' && !std::isalnum(static_cast<unsigned char>(c))) break;
        if (c == '/' && !name.empty()) break;
        name += static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    }
    return name;
}

std::vector<PageBlock> readPageText(std::string_view html) {
    std::vector<PageBlock> blocks;
    PageBlock current{PageBlock::Paragraph, {}};
    auto finish = [&](PageBlock::Kind next) {
        while (current.text.ends_with(' ')) current.text.pop_back();
        if (!current.text.empty()) blocks.push_back(current);
        current = {next, {}};
    };

    for (size_t at = 0; at < html.size();) {
        if (html.substr(at).starts_with("<!--")) {
            at = std::min(html.find("-->", at), html.size() - 3) + 3;
        } else if (html[at] == '<') {
            const size_t end = std::min(html.find('>', at), html.size());
            const std::string tag = tagName(html.substr(at + 1, end - at - 1));
            at = std::min(end + 1, html.size());
            if (tag == "script" || tag == "style") {
                at = std::min(html.find("</" + tag, at), html.size());
            } else if (tag == "title") {
                finish(PageBlock::Title);
            } else if (tag.size() == 2 && tag[0] == 'h' && std::isdigit(static_cast<unsigned char>(tag[1]))) {
                finish(PageBlock::Heading);
            } else if (tag == "li") {
                finish(PageBlock::Item);
            } else {
                static constexpr std::string_view BLOCKS[] = {"p",       "br",     "div",   "ul",   "ol",
                                                              "table",   "tr",     "hr",    "body", "section",
                                                              "article", "header", "footer"};
                const bool closes = tag.starts_with('/');
                const std::string name = tag.substr(closes);
                const bool isBlock = std::ranges::find(BLOCKS, name) != std::end(BLOCKS);
                if (isBlock || (closes && (name[0] == 'h' || name == "li" || name == "title")))
                    finish(PageBlock::Paragraph);
            }
        } else if (html[at] == '&' && html.substr(at, LONGEST_ENTITY).find(';') != std::string_view::npos) {
            const size_t end = html.find(';', at);
            appendEntity(current.text, html.substr(at + 1, end - at - 1));
            at = end + 1;
        } else if (std::isspace(static_cast<unsigned char>(html[at]))) {
            if (!current.text.empty() && !current.text.ends_with(' ')) current.text += ' ';
            at++;
        } else {
            current.text += html[at++];
        }
    }
    finish(PageBlock::Paragraph);
    return blocks;
}
