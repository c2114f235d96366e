#pragma once

#include <string>
#include <string_view>
#include <vector>

// A stretch of a web page as a reader sees it.
struct PageBlock {
    enum Kind { Title, Heading, Paragraph, Item } kind;
    std::string text;
    bool operator==(const PageBlock&) const = default;
};

// Reads the text of a simple web page: its title, headings, paragraphs and list items. What only a browser
// can show is left out.
std::vector<PageBlock> readPageText(std::string_view html);
