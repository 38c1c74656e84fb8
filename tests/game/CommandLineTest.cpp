#include <gtest/gtest.h>

#include "game/start/CommandLine.h"

namespace {

std::optional<CommandLine> Parse(std::vector<const char*> arguments, std::string* problem = nullptr) {
    arguments.insert(arguments.begin(), "play");
    std::string text;
    auto line = CommandLine::Parse(int(arguments.size()), arguments.data(), text);
    if (problem) *problem = text;
    return line;
}

TEST(CommandLineTest, ReadsEveryOption) {
    auto line = Parse({"--headless", "--fast",  "--seed", "7",           "--for",  "12.5",       "--size", "640x360",
                       "--shot",     "1:a.png", "--shot", "2.5:b:c.png", "--race", "Ring",       "--laps", "2",
                       "--auto",     "--car",   "10003",  "--record",    "a.txt",  "--language", "en"});
    ASSERT_TRUE(line);
    EXPECT_TRUE(line->isHeadless && line->isFast && line->isDrivenByItself);
    EXPECT_EQ(line->seed, 7u);
    EXPECT_EQ(line->seconds, 12.5f);
    EXPECT_EQ(line->width, 640);
    ASSERT_EQ(line->shots.size(), 2u);
    EXPECT_EQ(line->shots[1].file, "b:c.png");
    EXPECT_EQ(line->raceScene, "Ring");
    EXPECT_EQ(line->laps, 2);
    EXPECT_EQ(line->car, 10003);
    EXPECT_EQ(line->recordFile, "a.txt");
    EXPECT_EQ(line->language, "en");
}

TEST(CommandLineTest, WrongUseIsOneLine) {
    for (std::vector<const char*> wrong : std::vector<std::vector<const char*>>{{"--fly"},
                                                                                {"--seed"},
                                                                                {"--seed", "x"},
                                                                                {"--for", "-1"},
                                                                                {"--size", "0x0"},
                                                                                {"--size", "640"},
                                                                                {"--shot", "a.png"},
                                                                                {"--draw", "view"},
                                                                                {"--laps", "0"},
                                                                                {"--record", "--auto"},
                                                                                {"--race"},
                                                                                {"--race", "--auto"},
                                                                                {"--language", "fr"}}) {
        std::string problem;
        EXPECT_FALSE(Parse(wrong, &problem)) << wrong[0];
        EXPECT_FALSE(problem.empty()) << wrong[0];
        EXPECT_EQ(problem.find('\n'), std::string::npos);
    }
    std::string problem = "x";
    EXPECT_FALSE(Parse({"--help"}, &problem));
    EXPECT_TRUE(problem.empty());
}

}  // namespace
