#include <gtest/gtest.h>

#include "core/game.h"
#include "engine/platform/platform.h"

// Texts of the back end may name a link, so nothing else on the player's disk is opened.
TEST(OpenLink, TakesWebAddressesAndThePagesOfTheGame)
{
	for(const char *address :
	    {"https://kelvarin.example/news", "http://kelvarin.example", "pages/terms_eng.html", "pages/privacy_kor.html"})
		EXPECT_TRUE(OpenLink(address)) << address;
	for(const char *address :
	    {"", "pages/terms_none.html", "pages/../pages/terms_eng.html", "pages/style.css", "backend/store.json", "/etc/passwd",
	     "file:///etc/passwd", "ftp://kelvarin.example", "javascript:alert(1)"})
		EXPECT_FALSE(OpenLink(address)) << address;
}
