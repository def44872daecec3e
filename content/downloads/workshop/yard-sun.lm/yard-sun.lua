-- Light and shade on the ground of the yard.
YardLight "main"
