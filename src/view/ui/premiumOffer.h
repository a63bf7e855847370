#pragma once

// Chat and gifts are for premium players. Others are told so, and may become one.
bool isPremiumOrOffers();
