/*
 * Turns the bytes of a web page into a flat list of text blocks, in one pass and without building
 * a tree. The bytes are first brought to UTF-8; then readPageText walks over them with a single
 * open block, which characters and entities fill and certain tags end. Nesting isn't tracked: the
 * tag that ends a block also decides the kind of the next. Tags it has no rule for, such as
 * "span", vanish while their text stays.
 */
#include "game/account/page_text.h"

#include "engine/base/utf8.h"

#include <algorithm>
#include <cctype>
#include <cerrno>
#include <charconv>
#include <iconv.h>

// Counted from the "&" to the ";", both included, so a name has eight characters at most. An "&"
// without a ";" that near is plain text.
static constexpr size_t LONGEST_ENTITY = 10;

// A page that isn't in UTF-8 is in the encoding of older Chinese ones, which the newest includes. In both a
// character may be broken: what made the page has cut a text there.
static std::string inUtf8(std::string_view page) {
    std::string given(withoutMark(page));
    const std::u32string read = charactersOf(given);
    // Broken characters are weighed against the sound ones beyond ASCII, so a few cut ones don't
    // condemn a page: 1 broken among 200 Chinese characters leaves it as UTF-8. A page of pure
    // ASCII has 0 of both and stays as well.
    const auto broken = std::ranges::count(read, REPLACEMENT),
               whole = std::ranges::count_if(read, [](char32_t one) { return one > 0x7f; }) - broken;
    if (broken <= whole) return given;
    const iconv_t converter = iconv_open("UTF-8", "GB18030");
    if (converter == iconv_t(-1)) return given;
    // Nothing grows by more than half.
    std::string converted(given.size() * 2, '\0');
    char *from = given.data(), *to = converted.data();
    size_t left = given.size(), room = converted.size();
    // iconv stops at a sequence that it can't read and leaves the pointers and counts there.
    // Stepping over one byte lets it go on with the rest. Any other error, such as a character cut
    // off at the very end, ends the loop and keeps what was converted so far.
    while (iconv(converter, &from, &left, &to, &room) == size_t(-1) && errno == EILSEQ) {
        from++;
        left--;
    }
    iconv_close(converter);
    // room is what iconv left unused, so this cuts off the padding of zeros.
    converted.resize(converted.size() - room);
    return converted;
}

// Where that text stands, in small letters or capitals; else the end.
static size_t findTag(std::string_view html, std::string_view tag, size_t from) {
    // Only the page's side is put in small letters, so the wanted text has to be given in them.
    // The cast matters because tolower is undefined for negative values, which bytes beyond ASCII
    // can be.
    auto isSame = [](char given, char wanted) {
        return std::tolower(static_cast<unsigned char>(given)) == wanted;
    };
    const auto begin = html.begin() + static_cast<std::ptrdiff_t>(from);
    return static_cast<size_t>(std::search(begin, html.end(), tag.begin(), tag.end(), isSame) - html.begin());
}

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
        // "&#x2014;" is read as hexadecimal 2014, a dash. Where no number can be read, or it is
        // too large, code stays 0, fails the range check below, and the entity is kept as written.
        // Surrogates are refused since they are no characters of their own.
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
        // A slash counts only in front: "/p" keeps it as the mark of a closing tag, while "br/"
        // ends as "br".
        if (c == '/' && !name.empty()) break;
        name += static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    }
    return name;
}

std::vector<PageBlock> readPageText(std::string_view page) {
    const std::string text = inUtf8(page);
    const std::string_view html = text;
    std::vector<PageBlock> blocks;
    PageBlock current{PageBlock::Paragraph, {}};
    auto finish = [&](PageBlock::Kind next) {
        while (current.text.ends_with(' ')) current.text.pop_back();
        // Empty blocks are dropped, so "<div><p>" or several breaks in a row leave no trace in the
        // result.
        if (!current.text.empty()) blocks.push_back(current);
        current = {next, {}};
    };

    for (size_t at = 0; at < html.size();) {
        if (html.substr(at).starts_with("<!--")) {
            // Tested before other tags, because a ">" inside the comment would otherwise end it.
            // Without "-->" find gives npos, the minimum becomes size - 3, and at lands on the
            // page's end.
            at = std::min(html.find("-->", at), html.size() - 3) + 3;
        } else if (html[at] == '<') {
            const size_t end = std::min(html.find('>', at), html.size());
            const std::string tag = tagName(html.substr(at + 1, end - at - 1));
            at = std::min(end + 1, html.size());
            if (tag == "script" || tag == "style") {
                // Jumps over the content, which is no text for a reader. The closing tag found
                // here is read in the next round, where it has no effect.
                at = findTag(html, "</" + tag, at);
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
                // Closing a heading, list item or title opens a paragraph, so that text right
                // behind it doesn't join it.
                if (isBlock || (closes && (name[0] == 'h' || name == "li" || name == "title")))
                    finish(PageBlock::Paragraph);
            }
        } else if (html[at] == '&' && html.substr(at, LONGEST_ENTITY).find(';') != std::string_view::npos) {
            const size_t end = html.find(';', at);
            appendEntity(current.text, html.substr(at + 1, end - at - 1));
            at = end + 1;
        } else if (std::isspace(static_cast<unsigned char>(html[at]))) {
            // A run of white space becomes one space, and none at a block's beginning; finish()
            // removes the one at its end.
            if (!current.text.empty() && !current.text.ends_with(' ')) current.text += ' ';
            at++;
        } else {
            current.text += html[at++];
        }
    }
    // The last block may have no tag behind it that would end it.
    finish(PageBlock::Paragraph);
    return blocks;
}
