/*
 * Steps a CAnimatedPosition by hand through fixed spans of time and compares position, alpha and
 * velocity with values worked out beforehand. Step moves the queued actions on, and IsAnimating
 * tells whether some are left. No clock is involved, so the results depend only on the lengths
 * passed to Step.
 */
#include "KxCoreLib/UI/popups/CPositionActions.h"

#include <cmath>
#include <gtest/gtest.h>

TEST(AnimatedPosition, FollowsARubberBandAndComesToRest)
{
    CAnimatedPosition position;
    position.AddRubberBand(true, false, 200, 0, 0, 10, 0.1f);
    for (int n = 1; position.IsAnimating(); n++)
    {
        // Ends the test if the band never comes to rest.
        ASSERT_LT(n, 100);
        position.Step(30);   // which covers 0.3 of what is left
        if (position.IsAnimating())
        {
            EXPECT_NEAR(position.m_vPosition.x, 200 * (1 - std::pow(0.7, n)), 1e-2) << n;
        }
    }
    EXPECT_EQ(position.m_vPosition.x, 200);
}

TEST(AnimatedPosition, RunsWhatAnExclusiveActionAllows)
{
    CAnimatedPosition position;
    position.InsertAction(new CPositionActionMoveToPoint({100, 0, 0}, false, true, 100), 0);
    position.AlphaTo(0, 10);   // waits behind the move
    position.Step(50);
    EXPECT_FLOAT_EQ(position.m_vPosition.x, 50);
    EXPECT_EQ(position.m_fAlpha, 1);
    // Only one of these two steps may fade: 50 at speed 10 covers half the way from 1 to 0, and
    // two would leave 0.25.
    position.Step(50);
    position.Step(50);
    EXPECT_FLOAT_EQ(position.m_vPosition.x, 100);
    EXPECT_FLOAT_EQ(position.m_fAlpha, 0.5f);

    const CAnimatedPosition copy(position);
    EXPECT_NE(copy.FindAction(CPositionActionRubberBandAlpha::KIND),
              position.FindAction(CPositionActionRubberBandAlpha::KIND));
}

TEST(AnimatedPosition, MovesSmoothlyFadesAndBounces)
{
    CAnimatedPosition position;
    position.MoveTo(90, 0, 0);
    position.FadeTo(0, 100);
    position.Step(250);   // half way in time: between the fifth and the sixth point of the curve
    EXPECT_NEAR(position.m_vPosition.x, 90 * (0.69 + 0.85) / 2, 1e-2);
    EXPECT_EQ(position.m_fAlpha, 0);
    position.Step(250);
    EXPECT_EQ(position.m_vPosition.x, 90);
    EXPECT_FALSE(position.IsAnimating());

    position.GetVelocityAction(true)->SetVelocity(100, 0, 0);
    // Starting at 90, x would pass 100 within the step, so it stops on the limit and the velocity
    // turns round, times 0.5: 100 becomes -50.
    position.InsertAction(new CPositionActionBounds({0, 0, 0}, {100, 100, 100}, 0.5f), 1);
    position.Step(200);
    EXPECT_EQ(position.m_vPosition.x, 100);
    EXPECT_EQ(position.GetVelocityAction(false)->m_velocity.x, -50);
}
