#pragma once

/// What is asked of the server of adverts. It knows the texts by their digests: not a blank may
/// change.
namespace Corvane::Service::AdCore::QueryDetails {

inline constexpr const char* ChannelDetails = R"(
			query channel($channelId: ChannelID!, $adUnitIds: [AdUnitID!]!) {
				channel(id: $channelId) {
					id
					adUnits(ids: $adUnitIds) {
						id
						ad {
							...ad
						}
					}
				}
			}
			fragment ad on Ad {
				id
				campaignId
				adId
				__typename
				expiresAt
				actions {
					id
					targetUrl
					title
				}
				...textAd
				...imageAd
				...videoAd
			}
			
			fragment textAd on TextAd {
				title
				text
			}
			
			fragment imageAd on ImageAd {
				imageUrl
			}
			
			fragment videoAd on VideoAd {
				videoUrl
			})";

inline constexpr const char* StartAdImpressionDetails = R"(
			mutation startAdImpression($adId: ID!) {
				startAdImpression(id: $adId)
			})";

inline constexpr const char* FinishAdImpressionDetails = R"(
			mutation finishAdImpression($adId: ID!, $actionId: ActionID!) {
				finishAdImpression(id: $adId, actionId: $actionId)
			})";

}  // namespace Corvane::Service::AdCore::QueryDetails
